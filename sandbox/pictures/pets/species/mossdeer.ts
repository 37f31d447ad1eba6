/*
 * Describes a deer with moss on its antlers, as parts for drawFigure. Antlers and ears are passed
 * to both, but only the ear is in a joint. The flower is in hat because it is drawn once, on a
 * single antler.
 */
import {
  arms,
  both,
  dot,
  dots,
  ink,
  joint,
  limb,
  mark,
  roundHead,
  type Species,
  sittingBody,
  solid,
} from '../figure.ts';

const coat = '#E8B480';
const cream = '#FFF3DF';
const moss = '#86CF6E';
const hoof = '#9A6546';

/**
 * The branches come first, so that the two cushions of moss cover their tips at 52 26 and 75 28.
 */
const antler = [
  limb('M70 68C68 50 54 46 52 26M62 48C72 44 76 38 75 28', '#B98252', 6),
  solid('M39 27c-8-3-7-14 3-15 3-9 16-8 17 1 9 1 10 12 1 15-6 4-15 4-21-1z', moss),
  solid('M66 31c-5-2-5-10 2-11 3-6 12-5 13 1 6 2 6 9 0 11-5 2-11 2-15-1z', moss),
].join('');

/**
 * Draws the petal 5 above the centre 55 19 and turns it around that centre. Five petals need steps
 * of 360 / 5 = 72.
 */
const petal = (turn: number) =>
  `<ellipse cx="55" cy="14" rx="3.400" ry="4.600" transform="rotate(${turn} 55 19)"/>`;
/**
 * The yellow core must follow the petals, whose inner ends it covers.
 */
const flower = `<g fill="#fff" stroke="none">${[0, 72, 144, 216, 288].map(petal).join('')}</g>${dot(55, 19, 3, '#FFC93D')}`;

/** Moss grows on its antlers, and in spring a flower. */
export const mossdeer: Species = {
  ink: '#5B3728',
  iris: '#3DB07A',
  face: { gap: 31, eyes: 110, mouth: 143 },
  closeUp: [2, -6, 186],
  back: solid('M128 232C150 236 166 222 164 206 150 200 134 208 126 220z', cream),
  body:
    sittingBody(coat, cream, hoof, dots(cream, 3.5, [57, 222], [62, 234], [133, 222], [128, 234])) +
    arms(coat, hoof),
  ears: both(
    antler +
      joint(
        'ear',
        46,
        92,
        solid('M54 100C30 106 8 94 4 76 20 64 46 68 60 82z', coat) +
          mark('M46 93C32 96 19 89 13 79 26 73 42 77 50 85z', '#F7B9A4'),
      ),
  ),
  head: solid(
    roundHead,
    coat,
    mark(
      'M95 124C118 118 132 132 130 146 124 158 110 161 95 161S66 158 60 146C58 132 72 118 95 124z',
      cream,
    ) + dots(cream, 4, [95, 73], [79, 79], [111, 79]),
  ),
  hat: `${mark('M85 127Q95 121 105 127 106 135 95 138 84 135 85 127z', 'currentColor')}${ink('M95 137v4', 3)}${flower}`,
};
