/*
 * Describes a pet of stone as SVG parts that drawFigure puts together. The crystals belong to the
 * head and the moss is painted on both body and skull, so a picture of the head alone keeps its
 * character. It has its own body and arms instead of the shared sitting ones, with the arm in a
 * joint so that it can be addressed separately.
 */
import { both, joint, mark, type Species, solid, tone } from '../figure.ts';

const stone = '#B3B9D6';
const light = '#DCE1F3';
const moss = '#86CF6E';

/**
 * The middle crystal comes last because it overlaps the inner edges of the other two. Their feet
 * end at 68 to 70, below the top of the skull, which is painted after them and hides those ends.
 */
const crystals = [
  solid(
    'M72 70L64 44 74 28 88 40 90 68z',
    '#FFC94A',
    mark('M74 28L88 40 90 68 78 70 77 44z', '#FFE08A'),
  ),
  solid(
    'M118 70L128 50 120 36 106 46 104 68z',
    '#FFC94A',
    mark('M120 36L106 46 104 68 112 68 115 50z', '#FFE08A'),
  ),
  solid(
    'M84 70L82 32 95 14 110 32 108 70z',
    '#FFD65E',
    mark('M95 14L110 32 108 70 97 70 97 34z', '#FFF0B5'),
  ),
].join('');

export const boulder: Species = {
  ink: '#413F63',
  iris: '#F2A92C',
  face: { gap: 32, eyes: 114, mouth: 143 },
  closeUp: [18, 11, 154],
  body: [
    solid(
      'M56 152L36 188 38 226Q42 250 62 250H128Q148 250 152 226L154 188 134 152z',
      stone,
      mark('M56 152L36 188 60 196 72 160z', light) +
        mark('M66 186Q95 172 124 186 134 210 122 234 95 246 68 234 56 210 66 186z', light) +
        mark('M134 152L154 188 140 178 126 160z', moss),
    ),
    both(
      `<ellipse cx="64" cy="243" rx="21" ry="11" fill="${tone('#8D93B8')}"/>` +
        joint('arm', 54, 176, solid('M52 166L32 188 32 210Q44 224 60 212L70 186z', '#9DA4C8')),
    ),
  ].join(''),
  ears: both(
    joint(
      'ear',
      46,
      84,
      solid('M34 98L22 76 32 56 52 52 66 68z', stone) +
        mark('M38 86L32 75 38 65 48 64 54 72z', '#F3B7B0'),
    ),
  ),
  head:
    crystals +
    solid(
      'M62 64Q95 56 128 64 150 74 158 98 166 118 158 136 140 158 95 161 50 158 32 136 24 118 32 98 40 74 62 64z',
      stone,
      mark('M62 64L92 59 76 84 42 92 34 94Q44 72 62 64z', light) +
        mark('M150 146L164 120 160 104 146 124 128 156z', '#9CA2C6') +
        mark('M128 64Q150 74 157 95 146 98 140 90 130 92 128 82 116 80 120 70z', moss) +
        mark('M95 126Q122 122 126 142 120 158 95 160 70 158 64 142 68 122 95 126z', light),
    ),
  hat: mark('M84 127Q95 121 106 127 107 135 95 138 83 135 84 127z', 'currentColor'),
};
