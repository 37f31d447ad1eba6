/*
 * Builds SVG strings for the plants, buildings and boats of a landscape. What motif and dye make
 * is drawn around its own 0, so the path numbers are relative and the caller gives position and
 * size. dye also takes a colour and draws anew on each call. The trunk and the bamboo use picture
 * coordinates instead, because they run over a fixed height. No state is kept between calls, and
 * within a drawing later shapes cover earlier ones.
 */
import { repeat } from '../land.ts';
import { circle, glow, line, mixColors, place, shape } from '../svg.ts';

/** A drawing that stands at 0 and can be placed anywhere in any size. */
const motif = (drawing: string) => (x: number, y: number, size: number) =>
  place(x, y, size, drawing);

/** A motif whose colour can be chosen. */
const dye =
  (draw: (color: string) => string) => (x: number, y: number, size: number, color: string) =>
    place(x, y, size, draw(color));

/**
 * The width and height are radii, so the oval is twice as large: 60 and 17 cover 120 by 34.
 */
export const oval = (x: number, y: number, width: number, height: number, color: string) =>
  `<ellipse cx="${x}" cy="${y}" rx="${width}" ry="${height}" fill="${color}"/>`;

/**
 * The opacity sits on the group, so the drawing fades as one picture and overlapping parts don't
 * show through each other.
 */
export const faint = (opacity: number, drawing: string) => `<g opacity="${opacity}">${drawing}</g>`;

export const cloud = motif(
  shape('M-46 12c-14 0-14-20 2-20 2-18 28-22 36-6 10-8 28-2 26 12 18 0 18 14 4 14z', '#FFFFFF'),
);

/** Grass, or reed. */
export const tuft = dye((color) =>
  shape('M-14 2Q-12-12-18-20-6-14-5-4-4-20 2-30 6-18 5-4 8-14 18-18 12-10 14 2z', color),
);

export const pebble = dye((color) =>
  shape('M-20 8Q-24-10-6-13 12-16 20-2 24 8 18 8Q0 13-20 8z', [
    mixColors(color, '#FFFFFF', 0.3),
    color,
  ]),
);

export const bush = dye((color) =>
  shape('M-40 14C-50-10-30-26-12-22 0-34 26-30 30-16 48-14 48 6 42 14Q0 26-40 14z', [
    mixColors(color, '#BDF58A', 0.35),
    color,
  ]),
);

export const mushroom = motif(
  [
    shape('M-5 0L-4-16H4L5 0z', '#FFF3DF'),
    shape('M-16-14Q0-36 16-14z', '#FF7D5E'),
    circle(-5, -20, 2.5, '#fff'),
    circle(5, -19, 2, '#fff'),
  ].join(''),
);

/**
 * The tilt is inside the motif, so the tail turns with the diamond around 0, where the diagonals
 * cross. The caller's point is that crossing, not the lower end.
 */
export const kite = motif(
  `<g transform="rotate(20)">${shape('M0-34L24 0 0 44-24 0z', '#FF7D5E')}${shape('M0-34L24 0H0z', '#FFC95C')}${line('M0 44Q20 70 0 90T6 130', '#FF7D5E', 3)}</g>`,
);

export const pagoda = motif(
  repeat(6, (floor) => {
    // Floors rise by 18 while wall and roof reach 19, so no gap opens between them. At floor 5 the
    // base is -90 and the roof ends at -109, just past the spire's foot at -108.
    const y = -floor * 18;
    // Floor 0 is 26 wide and floor 5 is 10, as 26 - 16 = 10.
    const width = 26 - floor * 3.2;
    return (
      shape(`M${-width / 2} ${y}h${width}l-2-15h${4 - width}z`, '#D9896A') +
      shape(`M${-width / 2 - 4} ${y - 14}h${width + 8}l-4-5h${-width}z`, '#8F4E45')
    );
  }) + shape('M-3-108L0-150 3-108z', '#8F4E45'),
);

export const farmhouse = motif(
  [
    shape('M-34 0V-30H34V0z', '#FFFDF6'),
    shape('M-42-28L-28-46H28L42-28z', '#56606B'),
    shape('M-8 0V-18H6V0zM14-12h10v-10H14z', '#B9835A'),
  ].join(''),
);

/** A hut like those of five thousand years ago. */
export const hut = motif(
  [
    shape('M-26 0V-22H26V0z', '#C98F5B'),
    shape('M-42-16Q-14-38 0-66 14-38 42-16z', '#A8743F'),
    shape('M-7 0V-18H7V0z', '#6E4630'),
  ].join(''),
);

export const pavilion = motif(
  [
    shape('M-30 0V-4H30V0zM-24-4V-28H-19V-4zM19-4V-28H24V-4zM-3-4V-28H3V-4z', '#B85B4A'),
    shape('M-44-26Q-20-34 0-60 20-34 44-26z', '#4A6670'),
    circle(0, -62, 4, '#FFD257'),
  ].join(''),
);

export const boat = motif(
  shape('M-44-8Q0 10 44-8L34 8H-34z', '#7A4636') + shape('M-16-6Q0-30 16-6z', '#B9744F'),
);

/** Hangs at 0. */
export const ripeFruit = motif(
  [
    circle(0, 11, 14, '#FF7F3A'),
    circle(-4, 7, 4, '#FFC08A'),
    shape('M-9 0Q0-9 9 0 0 6-9 0z', '#5F8F4A'),
  ].join(''),
);

/** A lantern of stone that stands in the lake. */
export const stoneLantern = motif(
  [
    glow(0, -22, 46, '#FFE08A', 0.9),
    shape('M-12 6L-9-6H9L12 6zM-4-52L0-64 4-52zM-20-42Q0-58 20-42L14-38H-14z', '#46568C'),
    oval(0, -22, 17, 16, '#5C6DA6'),
    circle(0, -22, 7, '#FFE9A3'),
    circle(-13, -22, 3, '#FFE9A3'),
    circle(13, -22, 3, '#FFE9A3'),
    faint(0.35, line('M-10 16H10M-6 24H6M-3 32H3', '#FFE9A3', 3)),
  ].join(''),
);

/**
 * The dark oval has to come first: it sits 3 lower and shows only as a rim, down to 20 where the
 * upper one ends at 16.
 */
export const lotusLeaf = dye((color) =>
  [
    oval(0, 3, 60, 17, mixColors(color, '#12513F', 0.45)),
    oval(0, 0, 60, 16, color),
    line(
      'M0-2L-44-6M0-2L-30 9M0-2L8 13M0-2L42 6M0-2L30-11M0-2L-10-14',
      mixColors(color, '#FFFFFF', 0.4),
      2,
    ),
  ].join(''),
);

/**
 * The point 0 is the base of the petals, and the stem hangs 46 below it. Petals go from the outer
 * to the inner pair, so the palest one ends up in front.
 */
export const lotusFlower = motif(
  [
    line('M0 0V46', '#3B9A70', 5),
    shape('M0 0C-24 0-34-12-34-24-18-24-4-12 0 0zM0 0C24 0 34-12 34-24 18-24 4-12 0 0z', '#FF8FB0'),
    shape('M0 2C-20-6-24-22-20-36-6-28 0-12 0 2zM0 2C20-6 24-22 20-36 6-28 0-12 0 2z', '#FFB3C8'),
    shape('M0 2C-12-10-12-30 0-42 12-30 12-10 0 2z', '#FFD9E4'),
  ].join(''),
);

/** A trunk from the upper edge of the picture to the ground. */
export function trunk(x: number, width: number, color: string): string {
  // With x 100 and width 40, the trunk spans 80 to 120 at the top, 76 to 124 at 380 and 60 to 140
  // at the foot.
  const half = width / 2;
  return [
    shape(
      `M${x - half} -10L${x - half - 4} 380Q${x - half - 10} 410 ${x - width} 424H${x + width}Q${x + half + 10} 410 ${x + half + 4} 380L${x + half} -10z`,
      color,
    ),
    faint(0.25, line(`M${x - width / 5} 20V380M${x + width / 6} 60V400`, '#3A2418', 3)),
  ].join('');
}

export function bamboo(x: number, width: number, color: string): string {
  // Both leaves start at 0 0, so that each copy stays attached to the stem wherever a twig is
  // placed.
  const leaves = shape(
    'M0 0Q20-16 44-10 24 4 0 0zM0 0Q18 8 30 26 8 20 0 0z',
    mixColors(color, '#2E7A3C', 0.4),
  );
  // The remainders of x shift knots and twigs, so that stems at different places can differ while
  // the same x gives the same picture. For x 50 the knots start at 30 + 20 = 50 and the twigs at
  // 34 + 10 = 44.
  return [
    line(`M${x} -10V430`, color, width),
    repeat(6, (knot) =>
      line(
        `M${x - width / 2} ${30 + knot * 74 + (x % 30)}h${width}`,
        mixColors(color, '#FFFFFF', 0.5),
        3,
      ),
    ),
    repeat(3, (twig) =>
      place(x, 34 + twig * 148 + (x % 40), 1, leaves, { isMirrored: twig % 2 === 0 }),
    ),
  ].join('');
}
