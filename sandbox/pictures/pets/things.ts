/*
 * Draws the small pictures of food, elements, chests, coins and tools as SVG strings. They are
 * built once when the module loads and kept in tables by name, so shared pieces such as the coin
 * and the lid must be declared before the tables that use them. Each picture goes through
 * outlined, which gives it one ink for its edges. The results are groups without an svg element,
 * so whoever shows them has to supply the frame.
 */
import { repeat } from '../land.ts';
import { line, place } from '../svg.ts';
import { dot, ink, limb, mark, solid, tone } from './figure.ts';

/** Pictures of 96 × 96 pixels. Their outline is still visible at 14 pixels. */
export const thingFrame = { width: 96, height: 96 };

/**
 * Sets the ink as color and strokes with currentColor, so inner shapes that fill with currentColor
 * match the outline. Inner groups can still set their own stroke width.
 */
const outlined = (color: string, drawing: string) =>
  `<g color="${color}" stroke="currentColor" stroke-width="6" stroke-linejoin="round" stroke-linecap="round">${drawing}</g>`;

/**
 * Switches the stroke off, because the inherited 6 would add 3 on every side and turn a seed of 6
 * by 9 into one of 12 by 15.
 */
const drawSeeds = (color: string, ...places: [number, number][]) =>
  places
    .map(
      ([x, y]) => `<ellipse cx="${x}" cy="${y}" rx="3" ry="4.500" fill="${color}" stroke="none"/>`,
    )
    .join('');

/**
 * Order matters within each fruit: the apple's stalk comes before the flesh that covers its foot,
 * and the strawberry's leaves and seeds come after it. The names are plain strings, so the
 * compiler doesn't check a lookup.
 */
export const foods: Record<string, string> = {
  orange: outlined(
    '#8A3F14',
    solid('M48 20C72 20 88 36 88 56S72 91 48 91 8 76 8 56 24 20 48 20z', '#FF9F3D') +
      line('M21 52C23 42 29 35 38 33', '#FFDBA6', 7) +
      solid('M48 25C50 10 64 3 82 8 80 22 66 32 48 25z', '#6FC35F'),
  ),
  apple: outlined(
    '#7A1F2B',
    limb('M48 32C47 22 49 14 54 9', '#A8714A', 4) +
      solid(
        'M48 30C58 20 89 20 89 50 89 74 72 93 60 91 52 88 44 88 36 91 24 93 7 74 7 50 7 20 38 20 48 30z',
        '#FF6459',
      ) +
      line('M20 50C21 42 26 37 32 36', '#FFC9BC', 7) +
      solid('M56 22C62 8 76 4 88 9 84 23 70 28 56 22z', '#7CCB62'),
  ),
  strawberry: outlined(
    '#83203A',
    solid('M48 26C72 16 91 30 87 50 82 72 62 92 48 92S14 72 9 50C5 30 24 16 48 26z', '#FF5E73') +
      drawSeeds('#FFE39A', [28, 48], [48, 54], [68, 48], [38, 68], [58, 68]) +
      solid(
        'M48 7C54 15 66 11 77 15 75 26 65 31 58 30L48 41 38 30C31 31 21 26 19 15 30 11 42 15 48 7z',
        '#7CCB62',
      ),
  ),
  watermelon: outlined(
    '#1F5A3C',
    solid(
      'M5 30Q5 23 12 23H84Q91 23 91 30C89 64 71 85 48 85S7 64 5 30z',
      '#4FB56B',
      mark('M13 23H83C82 56 67 75 48 75S14 56 13 23z', '#EDF9D0') +
        mark('M20 23H76C75 51 63 67 48 67S21 51 20 23z', '#FF6B6B'),
    ) + drawSeeds('#5A2030', [36, 38], [48, 53], [60, 38]),
  ),
  banana: outlined(
    '#80511A',
    solid(
      'M64 9L77 6 81 20C93 52 74 85 36 89 22 90 12 85 9 79 7 72 13 67 20 67 50 65 66 46 65 20z',
      '#FFD84F',
      line('M75 28C78 52 60 72 30 78', '#F2AE2E', 5) +
        mark('M64 9L77 6 80 17 65 20z', '#A8714A') +
        mark('M9 79C7 72 13 67 20 67L19 86C14 85 11 83 9 79z', '#A8714A'),
    ),
  ),
};

/**
 * The disc has no outline and spans 4 to 92, which leaves a margin of 4 around it.
 */
const drawElement = (color: string, symbol: string) =>
  outlined(
    '#1E3A35',
    `<circle cx="48" cy="48" r="44" fill="${tone(color)}" stroke="none"/>${symbol}`,
  );

/**
 * Dark symbols take their ink from outlined through currentColor. The forest sets its stroke in a
 * style because a style wins over a stroke attribute on the same element.
 */
export const elements: Record<string, string> = {
  wind: drawElement(
    '#97DCFB',
    ink(
      'M18 40H56C70 40 70 20 56 20 49 20 46 25 46 29M18 56H68C84 56 82 77 68 77 61 77 58 72 58 68M28 72H42',
      8,
    ),
  ),
  forest: drawElement(
    '#2FD3A4',
    ink('M48 60V80', 9) +
      mark(
        'M48 14L72 46H62L76 66H20L34 46H24z',
        'currentColor',
        'style="stroke:currentColor;stroke-width:6"',
      ),
  ),
  fire: drawElement(
    '#FF9A2E',
    mark(
      'M50 14C54 30 74 38 74 58 74 74 62 82 48 82S22 74 22 58C22 46 30 40 32 30 38 34 40 38 41 42 48 34 50 24 50 14z',
      'currentColor',
    ) +
      mark('M49 50C54 58 60 60 60 68 60 76 54 79 48 79S36 75 36 67C36 61 46 58 49 50z', '#FFE27A'),
  ),
  earth: drawElement(
    '#D9A26B',
    ink('M22 66Q48 26 74 66z', 8) +
      mark('M22 66Q48 26 74 66z', 'currentColor') +
      ink('M26 80H70', 8),
  ),
  water: drawElement(
    '#3FCFFB',
    mark(
      'M48 12C58 30 72 42 72 58 72 73 61 82 48 82S24 73 24 58C24 42 38 30 48 12z',
      'currentColor',
    ) + line('M36 58C36 66 41 71 48 71', '#BFF1FF', 7),
  ),
  grass: drawElement(
    '#45EE9C',
    ink('M48 80V46', 8) +
      mark('M46 54C24 56 14 42 14 26 36 24 48 36 46 54z', 'currentColor') +
      mark('M50 46C50 26 62 16 82 18 82 36 70 48 50 46z', 'currentColor'),
  ),
  mountain: drawElement(
    '#FFE24A',
    mark(
      'M12 72L38 26Q42 20 46 26L58 46 62 40Q66 35 70 41L86 72Q86 76 82 76H16Q12 76 12 72z',
      'currentColor',
    ) + mark('M42 22L52 38 44 44 40 40 33 44 31 40z', '#FFF8CC'),
  ),
};

/** A coin from the front, 40 wide. */
const coin = [
  `<circle r="18" fill="${tone('#FFD23F')}"/>`,
  '<circle r="12.500" fill="none" stroke="#F2A71B" stroke-width="2.500"/>',
  line('M-4 8V-7H1.500A4.500 4.500 0 0 1 1.500 2H-4', '#9A5B0F', 4),
].join('');

/** One of a pile. */
const lyingCoin = `<path d="M-19-3V6A19 8 0 0 0 19 6V-3z" fill="${tone('#FFC233')}"/><ellipse cy="-3" rx="19" ry="8" fill="${tone('#FFE06B')}"/>`;
/**
 * Stacks from the bottom up, so each coin covers the face of the one below and leaves its rim
 * visible. Index 0 lies at 80 and index 5 at 80 - 55 = 25. Index 7 would lie at 3 and reach -8,
 * outside the frame.
 */
const pile = (x: number, count: number) =>
  `<g stroke-width="4">${repeat(count, (index) => place(x, 80 - index * 11, 1, lyingCoin))}</g>`;

const chestBody = solid(
  'M10 52H86V82Q86 90 78 90H18Q10 90 10 82z',
  '#C98650',
  mark('M10 52H86V62H10z', '#A9683A') + mark('M20 52H30V90H20zM66 52H76V90H66z', '#FFD257'),
);
/**
 * Straddles the seam between lid and body, so it has to be painted after both.
 */
const lock = solid('M39 50H57V64Q57 70 48 70T39 64z', '#FFE07A') + ink('M48 57V62', 4);
const openLid = solid(
  'M14 50L6 30Q8 12 24 12H72Q88 12 90 30L82 50z',
  '#8A5230',
  mark('M20 50L14 32Q16 22 26 22H70Q80 22 82 32L76 50z', '#5E3522'),
);

/**
 * The closed lid is painted over the body and overlaps it by 2. The open lid goes before the body,
 * because it stands behind it.
 */
export const chests: Record<string, string> = {
  available: outlined(
    '#5A2F1E',
    [
      chestBody,
      solid(
        'M10 54V36Q10 16 30 16H66Q86 16 86 36V54z',
        '#DB9A5F',
        mark('M20 16H30V54H20zM66 16H76V54H66z', '#FFD257'),
      ),
      lock,
    ].join(''),
  ),
  empty: outlined('#5A2F1E', openLid + chestBody + ink('M36 74Q48 66 60 74', 4)),
};

/**
 * The cord at 31 hides the seam between the bag and its neck, so it follows both.
 */
const pouch = [
  solid('M34 30C10 44 6 90 26 90H70C90 90 86 44 62 30z', '#3DBB8B'),
  solid('M30 12Q48 22 66 12L60 31H36z', '#5FD6A6'),
  line('M33 31H63', '#FFD257', 6),
  place(48, 62, 0.95, coin),
].join('');

/**
 * The position in the list gives the key, from 1 to 6, so a new entry in the middle renumbers
 * those after it. The single coin has a stroke of 3 because its scale of 2.2 makes that 6.6, close
 * to the usual 6. In the last picture the coins come before the chest body, which hides their
 * lower parts.
 */
export const coinPiles: Record<string, string> = Object.fromEntries(
  [
    `<g stroke-width="3">${place(48, 50, 2.2, coin)}</g>`,
    pile(28, 2) + pile(68, 4),
    pile(22, 3) + pile(74, 4) + pile(48, 6),
    pouch,
    pile(22, 2) + pouch + pile(74, 3),
    `${openLid}${place(30, 44, 0.8, coin)}${place(64, 42, 0.8, coin)}${place(47, 36, 0.95, coin)}${chestBody}${lock}`,
  ].map((drawing, index) => [String(index + 1), outlined('#7A4310', drawing)]),
);

/**
 * Loop and loose end both start at 48 74, so they read as one rope. The dot marks the loose end at
 * 84 84, and the short strokes follow the loop to show its twist.
 */
export const captureItems: Record<string, string> = {
  rope: outlined(
    '#7A4310',
    [
      limb(
        'M48 74C20 74 10 58 12 42 14 22 34 12 54 14 76 16 86 32 82 48 78 64 56 66 44 58',
        '#F2C14E',
        7,
      ),
      limb('M48 74C62 74 70 80 84 84', '#F2C14E', 7),
      dot(84, 84, 6, '#1FFD91'),
      line('M20 30L28 36M40 13L42 22M66 17L62 25M84 36L76 38', '#C98A22', 3),
    ].join(''),
  ),
};
