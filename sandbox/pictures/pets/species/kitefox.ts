/*
 * Describes a fox with a kite behind it, as parts for drawFigure. The kite is in back, which
 * showHead empties, while the nose is in hat and stays in the small picture. Ears and arms use the
 * same sky colour as the mask on the face, so one constant recolours them together.
 */
import { line } from '../../svg.ts';
import { arms, both, dot, joint, mark, type Species, sittingBody, solid } from '../figure.ts';

const paper = '#F6FBFF';
const sky = '#8FD3F5';
const red = '#FF7D5E';

/**
 * Three marks colour three of the four fields around 157 187, and the lower left one keeps the red
 * below. The spars come last, so they cover the seams.
 */
const kite = [
  line('M150 236C160 246 172 236 180 246', '#FF7D5E', 4),
  solid(
    'M162 142L188 184 152 238 130 186z',
    red,
    mark('M162 142L188 184 157 187z', '#FFC95C') +
      mark('M157 187L188 184 152 238z', '#FF9A7A') +
      mark('M162 142L157 187 130 186z', '#FFE3A6') +
      line('M162 142L152 238M130 186L188 184', '#FFF6E2', 2.5),
  ),
].join('');

export const kitefox: Species = {
  ink: '#33507C',
  iris: '#3FA9EC',
  face: { gap: 31, eyes: 114, mouth: 140 },
  closeUp: [10, 6, 170],
  back: kite,
  body: sittingBody(sky, paper, '#5C86B8') + arms(sky, '#5C86B8'),
  ears: both(
    joint(
      'ear',
      60,
      80,
      solid(
        'M38 96C31 68 30 42 35 22Q39 14 48 21C64 36 80 52 88 70z',
        sky,
        mark('M38 96C31 68 30 42 35 22L62 82z', '#C9EBFB'),
      ) + mark('M49 76C45 62 44 50 45 41 54 49 62 58 68 66z', red),
    ),
  ),
  head: solid(
    'M95 60C130 60 150 78 155 102 159 114 168 122 177 128 166 132 161 136 154 143 140 157 118 161 95 161S50 157 36 143C29 136 24 132 13 128 22 122 31 114 35 102 40 78 60 60 95 60z',
    paper,
    mark(
      'M95 60C130 60 150 78 155 102 138 86 112 96 95 128 78 96 52 86 35 102 40 78 60 60 95 60z',
      sky,
    ) +
      mark('M95 62L104 79 95 98 86 79z', red) +
      mark('M95 62L104 79 95 82z', '#FFC95C'),
  ),
  hat:
    mark('M87 126Q95 121 103 126 103 132 95 135 87 132 87 126z', 'currentColor') +
    dot(92, 127, 1.6, '#fff'),
};
