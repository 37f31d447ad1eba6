/*
 * Draws people in ten poses, each a function that turns three colours into SVG markup. Within a
 * pose the parts are listed from back to front, so moving a line changes what covers what. Heads,
 * torsos and limbs are shared helpers in the same units, with negative y pointing up. Scenes take
 * clothes from dressGroup and pass them to drawFigure, which scales the pose and puts it in its
 * place.
 */
import type { Random } from '../random.ts';
import { line as limb, mixColors, place, shape } from './svg.ts';

/** People are 100 units high, with the feet at 0, 0, and look to the right. */

const jackets = ['#14C98A', '#FF6B57', '#FFB82E', '#2F8FE0', '#F26D9B', '#7C62DB'] as const;
const trousers = ['#26303A', '#2F4A5C', '#4A4038'] as const;
const packs = ['#1B7F5C', '#D9503C', '#2F5D8A', '#E89A2E'] as const;
const skin = '#EFB68E';
const hair = '#2B2320';

/**
 * The colours of one person. The poses mix the darker and lighter tones from these, so no others
 * need to be stored.
 */
interface Clothes {
  /**
   * Also the colour of the cyclist's helmet and the blade of the paddle.
   */
  jacket: string;
  /**
   * The runner and the player wear them as shorts over bare legs.
   */
  trousers: string;
  /** Also the colour of a cap, a bicycle or a board. */
  pack: string;
}

/** Different clothes for each person. Never white, which can't be seen on snow, mist and paper. */
export const dressGroup = (random: Random, count: number): Clothes[] =>
  random.sample(jackets, count).map((jacket) => ({
    jacket,
    trousers: random.pick(trousers),
    pack: random.pick(packs),
  }));

/**
 * Darkens the arm and the leg on the far side, which would otherwise merge with the near ones.
 */
const dim = (color: string) => mixColors(color, '#10202A', 0.3);

/**
 * Centres the head on x and y. The neck comes first, so that the face covers its upper end.
 * Without a cap the person gets hair.
 */
function head(x: number, y: number, cap?: string): string {
  const top = cap
    ? `<path d="M-9.500-1a9.500 9.500 0 0 1 18.500-3l6 1q1 3-3 3z" fill="${cap}"/>`
    : `<path d="M-9.500 3a9.500 9.500 0 0 1 17-9l-6 3-3 6z" fill="${hair}"/>`;
  return `<g transform="translate(${x} ${y})">${limb('M-2 6L-4 13', skin, 6)}<circle r="8.500" fill="${skin}"/>${top}</g>`;
}

/**
 * For people who look away from the viewer: hair fills the whole circle and no skin shows. It's
 * always centred on x = 0, like the bodies of these poses.
 */
const headFromBehind = (y: number, cap: string) =>
  `<circle cy="${y}" r="8.500" fill="${hair}"/><path d="M-9.500 ${y}a9.500 9.500 0 0 1 19 0q-9.500 3-19 0z" fill="${cap}"/>`;

/**
 * The second shape darkens the back half by 12%, which gives the body some depth.
 */
const torso = (jacket: string) =>
  shape('M-9-73Q0-82 8-74L10-45Q0-41-10-45z', jacket) +
  shape('M-9-73Q-4-78 0-78L-2-43-10-45z', '#000', 'opacity=".12"');

/**
 * The far arm, the stick and the far leg come first, the near arm after the torso. The pack is
 * drawn before the torso, so the body covers its front edge.
 */
const hiker = ({ jacket, trousers, pack }: Clothes) =>
  [
    limb('M2-70L12-60L22-58', dim(jacket), 7),
    limb('M23-64L31 0', '#5B4A3B', 2),
    limb('M-1-46L-7-24L-19-5', dim(trousers), 9),
    limb('M-20-3l7 2', '#3A2D28', 6),
    limb('M1-46L11-25L8-4', trousers, 9.5),
    limb('M8-2h8', '#4B362B', 6),
    `<rect x="-27" y="-79" width="20" height="36" rx="7" fill="${pack}"/><rect x="-28" y="-85" width="20" height="9" rx="4.500" fill="#F0DDB8"/><path d="M-25-62h9v13h-9z" fill="#000" opacity=".16"/>`,
    torso(jacket),
    limb('M-6-74Q4-66-6-52', dim(pack), 3),
    limb('M2-70L5-56L15-51', mixColors(jacket, '#FFFFFF', 0.12), 7),
    `<circle cx="17" cy="-51" r="3.600" fill="${skin}"/>`,
    head(5, -88, pack),
  ].join('');

/**
 * Seen from behind, so the pack comes after the jacket and covers it, unlike the hiker's.
 */
const walker = ({ jacket, trousers, pack }: Clothes) =>
  [
    limb('M-4-46L-6-24L-5-3', trousers, 9.5),
    limb('M4-46L8-25L7-10', dim(trousers), 9),
    limb('M-7-1h4M5-8h4', '#3A2D28', 6),
    limb('M-10-71L-18-57L-15-45M10-71L18-58L17-45', jacket, 7),
    limb('M20-52L25 0', '#5B4A3B', 2),
    shape('M-13-72Q0-82 13-72L10-44H-10z', jacket),
    `<rect x="-12" y="-78" width="24" height="36" rx="8" fill="${pack}"/><rect x="-8" y="-60" width="16" height="14" rx="4" fill="#000" opacity=".16"/><rect x="-13" y="-82" width="26" height="8" rx="4" fill="#F0DDB8"/>`,
    headFromBehind(-90, pack),
  ].join('');

/**
 * The raised hands reach about 112 units, so at a height of 50 they end 56 above the feet.
 */
const winner = ({ jacket, trousers, pack }: Clothes) =>
  [
    limb('M-4-46L-9-24L-10-3M4-46L9-24L10-3', trousers, 9.5),
    limb('M-12-1h4M8-1h4', '#3A2D28', 6),
    limb('M-10-71L-23-84L-25-103M10-71L22-86L27-104', jacket, 7),
    `<circle cx="-25" cy="-107" r="3.800" fill="${skin}"/><circle cx="28" cy="-108" r="3.800" fill="${skin}"/>`,
    shape('M-13-72Q0-82 13-72L11-43H-11z', jacket),
    shape('M0-78Q8-78 13-72L11-43H2z', '#fff', 'opacity=".14"'),
    headFromBehind(-89, pack),
  ].join('');

/**
 * The hips are 20 units above the feet, so whatever the person sits on should be about that high.
 * The standing torso is moved down by 26 to meet them, from -45 to -19.
 */
const sitter = ({ jacket, trousers, pack }: Clothes) =>
  [
    limb('M0-20L19-25L20-3', dim(trousers), 9),
    limb('M-2-20L24-22L27-3', trousers, 9.5),
    limb('M27-1h8', '#4B362B', 6),
    place(-1, 26, 1, torso(jacket)),
    limb('M0-44L8-31L22-35', mixColors(jacket, '#FFFFFF', 0.12), 7),
    `<circle cx="24" cy="-36" r="3.600" fill="${skin}"/><path d="M22-46h9l-1 10h-7z" fill="#F4EBDC"/>`,
    head(4, -62, pack),
  ].join('');

/**
 * The shorts are short, thick strokes of 12 and 13 units over legs of about 8, so they have to
 * follow the legs.
 */
const runner = ({ jacket, trousers, pack }: Clothes) =>
  [
    limb('M8-71L20-59L29-66', dim(skin), 6),
    limb('M-1-45L-14-33L-30-37', dim(skin), 7.5),
    limb('M-30-37l-2-7', pack, 6),
    limb('M0-45L16-37L11-18L15-4', skin, 8),
    limb('M14-2h9', pack, 6),
    limb('M0-47L9-41', trousers, 13),
    limb('M-1-47L-8-41', dim(trousers), 12),
    limb('M6-69L1-51', jacket, 17),
    limb('M5-70L-9-61L-14-70', skin, 6.5),
    head(15, -88, pack),
  ].join('');

function cyclist({ jacket, trousers, pack }: Clothes): string {
  // A radius of 19 around y = -20, plus half the stroke, puts the tyre on the ground. The frame
  // below ends at the same centres, -29 and 31, so wheels and frame have to move together.
  const wheel = (x: number) =>
    `<circle cx="${x}" cy="-20" r="19" fill="#fff" fill-opacity=".12" stroke="#20262B" stroke-width="3.400"/><path d="M${x - 18}-20h36M${x}-38v36" stroke="#20262B" stroke-width=".7"/>`;
  // The far leg is drawn before the frame and the near leg after it, so the bicycle is between
  // them.
  return [
    wheel(-29),
    wheel(31),
    limb('M-1-50L12-40L6-19', dim(trousers), 8),
    limb('M-29-20L-14-47L18-49L31-20M-14-47L1-19L18-49M1-19L-29-20M18-49l-2-8h9', pack, 4),
    limb('M-22-54h14', '#20262B', 4.5),
    limb('M-14-56L3-44L-1-16', trousers, 9.5),
    limb('M-4-14h9', '#20262B', 5),
    limb('M-13-60L6-75', jacket, 17),
    limb('M8-74L14-61L22-57', skin, 6.5),
    head(19, -88),
    `<path d="M8-90Q9-103 21-102T32-91z" fill="${jacket}"/>`,
  ].join('');
}

/**
 * The feet stand on the deck at -7, so y = 0 lies within the board. The paddle reaches down to
 * about 21, below the board, and comes before the hands that hold it.
 */
const paddler = ({ jacket, trousers, pack }: Clothes) =>
  [
    '<ellipse cx="3" cy="8" rx="80" ry="6" fill="#08323A" opacity=".25"/>',
    shape(
      'M-68-2Q-60-7-40-7H30Q64-7 80-1 64 6 30 6H-40Q-62 6-68-2z',
      mixColors(pack, '#FFFFFF', 0.15),
    ),
    shape('M-50-5H54Q30-1-40-1z', '#fff', 'opacity=".45"'),
    limb('M-3-44L9-25L8-7', dim(trousers), 9),
    limb('M-4-44L-9-24L-11-7', trousers, 9.5),
    limb('M25-88L35 10', '#F2E2C4', 3),
    limb('M35 8l2 13', jacket, 8),
    place(0, 0, 1, torso(jacket)),
    limb('M1-70L16-72L27-78M2-66L16-52L30-46', skin, 6.5),
    head(5, -88, pack),
  ].join('');

/**
 * Seen from behind with both feet above y = 0, since the person hangs on a wall instead of
 * standing.
 */
const climber = ({ jacket, trousers, pack }: Clothes) =>
  [
    limb('M-5-44L-20-32L-16-12M5-44L21-30L20-6', trousers, 9.5),
    limb('M-17-10l-3 2M20-4l4 1', pack, 7),
    limb('M-9-71L-21-84L-18-103M9-71L22-72L27-92', skin, 6.5),
    shape('M-12-72Q0-80 12-72L9-43H-9z', jacket),
    limb('M-9-45H9', '#26303A', 4),
    `<rect x="-7" y="-46" width="11" height="12" rx="4" fill="#F4EBDC"/>`,
    headFromBehind(-87, pack),
  ].join('');

/**
 * The racket reaches almost 150 units up, so a scene has to leave half the height again free above
 * the player.
 */
const player = ({ jacket, trousers, pack }: Clothes) =>
  [
    limb('M-3-46L-17-27L-31-6', dim(skin), 7.5),
    limb('M2-46L19-30L20-4', skin, 8),
    limb('M-33-4l7 3M20-2h9', pack, 6),
    limb('M-2-46L-9-37M2-46L11-38', trousers, 13),
    limb('M4-69L16-62L27-70', dim(skin), 6.5),
    torso(jacket),
    limb('M-2-72L-12-88L-4-102', skin, 6.5),
    limb('M-4-102L9-122', '#26303A', 3),
    '<ellipse cx="17" cy="-134" rx="10" ry="14" transform="rotate(34 17-134)" fill="#fff" fill-opacity=".35" stroke="#14C98A" stroke-width="3"/>',
    head(5, -89),
  ].join('');

/** Stands behind bushes, so the legs aren't drawn. */
const picker = ({ jacket }: Clothes) =>
  [
    '<path d="M-32-60h20l-3 28h-14z" fill="#C99450"/><path d="M-31-52h18M-30-43h16" stroke="#9B6B34" stroke-width="2"/>',
    place(0, 8, 1, torso(jacket)),
    limb('M0-62L12-46L26-38', mixColors(jacket, '#FFFFFF', 0.14), 7.5),
    `<circle cx="28" cy="-37" r="3.800" fill="${skin}"/>`,
    head(7, -78),
    '<path d="M-15-79Q2-88 8-98 14-88 31-79 8-72-15-79z" fill="#E8C98A"/><path d="M8-98Q14-88 31-79 20-75 8-75z" fill="#C99F5A"/>',
  ].join('');

/**
 * A pose becomes available by its entry here, since the type of the names is derived from the
 * keys.
 */
const drawings = {
  hiker,
  walker,
  winner,
  sitter,
  runner,
  cyclist,
  paddler,
  climber,
  player,
  picker,
};

export type Figure = keyof typeof drawings;

/**
 * x and y are the point between the feet, and `height` is that of a standing person: 50 gives a
 * scale of 0.5. Raised arms go beyond it, and the sitter stays below.
 */
export function drawFigure(
  figure: Figure,
  clothes: Clothes,
  { x, y, height, isMirrored }: { x: number; y: number; height: number; isMirrored?: boolean },
): string {
  // The paddler brings a shadow of their own on the water, and the climber and the picker don't
  // stand on visible ground.
  const shadow =
    figure === 'paddler' || figure === 'climber' || figure === 'picker'
      ? ''
      : '<ellipse cx="2" rx="26" ry="3.500" fill="#0B1F24" opacity=".22"/>';
  // The shadow comes first, under the feet, and is scaled and mirrored together with the person.
  return place(x, y, height / 100, shadow + drawings[figure](clothes), { isMirrored });
}
