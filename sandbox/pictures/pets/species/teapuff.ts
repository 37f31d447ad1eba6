/*
 * Describes a round tea creature that is nearly all head, as parts for drawFigure. The cup and the
 * paws around it are in front, so they go together in showHead and pack.
 */
import { line } from '../../svg.ts';
import { both, joint, mark, type Species, solid, tone } from '../figure.ts';

const matcha = '#BCE38C';
const leaf = '#62BD5C';

const leaves = [
  both(
    solid('M93 100C68 98 46 80 44 50 74 46 98 68 93 100z', leaf) +
      line('M86 90C76 82 64 72 56 60', '#A8E08A', 3),
  ),
  solid('M95 100C82 80 84 48 95 32 106 48 108 80 95 100z', '#D9F2A0'),
].join('');

const cup = [
  solid(
    'M66 206H124Q124 238 106 242H84Q66 238 66 206z',
    '#EFFCF6',
    mark('M66 214H124L122 222H68z', '#7CCBB4'),
  ),
  mark('M72 208H118Q95 214 72 208z', '#C6A64E'),
  both(
    `<ellipse cx="64" cy="222" rx="9" ry="12" fill="${tone(matcha)}" transform="rotate(-24 64 222)"/>`,
  ),
].join('');

/**
 * As the head reaches down to 248, its numbers differ from other pets. The close-up covers 31 to
 * 250, and pack lifts the figure by 180 - 156 = 24 so that the mouth clears the rucksack.
 */
export const teapuff: Species = {
  ink: '#33603E',
  iris: '#6DB043',
  face: { gap: 30, eyes: 158, mouth: 180 },
  closeUp: [-14, 31, 219],
  body: both(`<ellipse cx="68" cy="245" rx="18" ry="9" fill="${tone('#8FBF5E')}"/>`),
  ears: joint('ear', 95, 104, leaves),
  head: solid(
    'M95 96C116 94 136 102 150 117 155 113 162 113 167 116 166 123 164 129 161 134 170 150 173 168 171 184 166 226 134 248 95 248S24 226 19 184C17 168 20 150 29 134 26 129 24 123 23 116 28 113 35 113 40 117 54 102 74 94 95 96z',
    matcha,
    mark(
      'M95 176C124 172 144 190 138 214 130 238 112 246 95 246S60 238 52 214C46 190 66 172 95 176z',
      '#E9F7C9',
    ),
  ),
  front: joint('breath', 95, 250, cup),
};
