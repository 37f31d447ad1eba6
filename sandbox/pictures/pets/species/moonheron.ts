import { both, dot, ink, joint, limb, mark, type Species, solid } from '../figure.ts';

const white = '#F5F8FF';
const night = '#6277CF';
const gold = '#FFD766';

export const moonheron: Species = {
  ink: '#2C3768',
  iris: '#6E8BF2',
  face: { gap: 29, eyes: 106, mouth: 134 },
  closeUp: [14, 16, 162],
  back: solid('M120 214C146 226 168 222 178 206 164 204 158 196 150 186z', night),
  body: [
    both(limb('M78 222V244M66 247H86', '#F7B267', 4)),
    solid('M95 136C142 142 156 184 142 212 126 234 64 234 48 212 34 184 48 142 95 136z', white),
    both(
      joint(
        'arm',
        62,
        160,
        solid('M62 150C36 164 28 200 42 226 50 222 54 218 56 214 64 216 76 190 78 158z', night) +
          dot(50, 184, 2.6, gold) +
          dot(58, 200, 2, '#fff') +
          dot(62, 176, 2, '#fff') +
          dot(46, 206, 1.8, '#fff'),
      ),
    ),
  ].join(''),
  ears: joint(
    'ear',
    112,
    64,
    solid(
      'M100 66C112 34 146 20 176 32 160 36 152 42 148 50 160 48 170 52 178 60 158 58 142 66 134 80z',
      night,
    ),
  ),
  head: solid(
    'M95 54C130 54 153 78 153 107 153 138 128 154 95 154S37 138 37 107C37 78 60 54 95 54z',
    white,
    mark('M95 54C130 54 153 78 153 107 140 84 122 92 95 92S50 84 37 107C37 78 60 54 95 54z', night),
  ),
  hat: [
    mark('M92 62a13 13 0 1 0 15 17 11 11 0 1 1-15-17z', gold),
    dot(66, 78, 2, '#fff'),
    dot(124, 74, 2, '#fff'),
    dot(134, 86, 1.6, '#fff'),
    solid('M78 124Q95 110 112 124 106 136 95 140 84 136 78 124z', '#FFB84D'),
    ink('M90 123v1M100 123v1', 2.5),
  ].join(''),
};
