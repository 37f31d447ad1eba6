/*
 * Composes the pictures of walks over hills, ridges, summits and tea slopes, and offers the group,
 * way and meadow drawings that other motifs reuse. A scene first defines its land line as a
 * function of x, then derives from it the outline, the trees and the feet of the people, usually
 * set a few units below the line so that they don't float. Layers are joined from back to front.
 * Lists of spots therefore have to be ordered from far to near where people may overlap.
 */
import { drawFigure, dressGroup, type Figure } from '../figures.ts';
import {
  drawHills,
  drawSky,
  drawTree,
  drawTrees,
  type Ground,
  mountainGround,
  outline,
  repeat,
  rollingGround,
  type Stage,
} from '../land.ts';
import { keepGreen } from '../light.ts';
import { glow, line, mixColors, place, round, shape } from '../svg.ts';

/** The position and height of a person. */
export type Spot = [x: number, y: number, height: number];

/**
 * Dresses all the people of one call together and draws them in the order of their spots. Calls
 * made separately are dressed separately. The clothes are drawn from the random source before any
 * height is varied, by 5 percent down to 4 percent up.
 */
export function drawGroup(
  { random }: Stage,
  figure: Figure,
  spots: readonly Spot[],
  isMirrored = false,
): string {
  const clothes = dressGroup(random, spots.length);
  return spots
    .map(([x, y, height], person) => {
      // A person for whom there are no clothes is left out.
      const wear = clothes[person];
      return wear
        ? drawFigure(figure, wear, {
            x,
            y,
            height: height * random.between(0.95, 1.04),
            isMirrored,
          })
        : '';
    })
    .join('');
}

/** A way that winds towards the viewer. `nearness` goes from 0 at its far end to 1 at the near one. */
export function windingWay(top: { x: number; y: number }, swing: number, width = 150) {
  // At 0 the way is 5 wide at its top point. At 1 it has reached y 640, below the picture's edge,
  // and with the default width is 155 wide. The swing grows on the way down: with 90, the near end
  // lies about 108 to the left of the top.
  return (nearness: number) => ({
    x: top.x + Math.sin(nearness * 5) * swing * (0.25 + nearness),
    y: top.y + (640 - top.y) * nearness ** 1.15,
    width: 5 + width * nearness ** 1.4,
  });
}

export function drawWay(
  way: ReturnType<typeof windingWay>,
  fill: string | readonly string[],
): string {
  // Divides by 24 because 25 points have 24 gaps, so both ends, 0 and 1, are included.
  const steps = Array.from({ length: 25 }, (_, step) => way(step / 24));
  const left = steps.map(({ x, y, width }) => `${round(x - width / 2)} ${round(y)}`);
  // Reversed, so that the outline runs down the left side and back up the right. Without this the
  // shape would cross itself.
  const right = steps.map(({ x, y, width }) => `${round(x + width / 2)} ${round(y)}`).reverse();
  return shape(`M${[...left, ...right].join('L')}z`, fill);
}

/** Tufts and flowers, so that a meadow has more than one colour. */
export function drawMeadow({ random, light }: Stage, ground: Ground): string {
  const near = mixColors(light.ground, light.trees, 0.75);
  // Draws one upright stroke whose length grows with the cube of its y, which makes near grass
  // taller: a rise of 9 gives 9 at y 500 and about 15.6 at 600. Flowers pass 0.5 and a thicker
  // line, so they end up as small dabs.
  const spot = (rise: number) => {
    const x = random.between(0, 800);
    // Starts at 8 percent of the way down, so that no tuft grows from the very edge of the land.
    const y = ground(x) + (600 - ground(x)) * random.between(0.08, 1);
    return `M${round(x)} ${round(y)}l${round(random.between(-3, 3))}-${round(rise * (y / 500) ** 3)}`;
  };
  return [
    shape(outline(ground), [mixColors(light.ground, light.sun, 0.22), light.ground, near]),
    line(
      repeat(70, () => spot(9)),
      mixColors(light.ground, light.sun, 0.35),
      2,
      'opacity=".5"',
    ),
    line(
      repeat(22, () => spot(0.5)),
      random.pick(['#FFE27A', '#FFFFFF', '#FFB3A0']),
      5,
      'opacity=".85"',
    ),
  ].join('');
}

/** A path through a meadow towards the hills, and the group on it. */
export function drawPath(stage: Stage, figure: 'walker' | 'runner'): string {
  const { random, light } = stage;
  const ground = rollingGround(random, 425, 34);
  // Only x is used from here. The height follows once the land line can be asked for it.
  const top = { x: random.between(380, 470), y: 0 };
  const way = windingWay({ x: top.x, y: ground(top.x) + 2 }, random.pick([-90, 90]), 210);
  // From far to near, one person left of the middle, one on it and one right of it, by 16 percent
  // of the way's width there. The heights grow from about 90 to about 143.
  const spots = [0.42, 0.56, 0.78].map((nearness, person): Spot => {
    const { x, y, width } = way(nearness);
    return [x + (person - 1) * width * 0.16, y, 36 + 140 * nearness ** 1.1];
  });
  return [
    drawSky(stage),
    drawHills(stage, { y: 430 }),
    drawMeadow(stage, ground),
    drawWay(way, [
      mixColors('#F6E3B8', light.ground, 0.3),
      mixColors('#F2D9A6', light.ground, 0.12),
    ]),
    drawTrees(stage, ground, { size: 170, count: 17, depth: 90 }),
    drawGroup(stage, figure, spots),
  ].join('');
}

/** Up along the ridge, towards a pavilion. */
export function drawRidge(stage: Stage, figure: 'hiker' | 'runner'): string {
  const { random, light } = stage;
  const roll = rollingGround(random, 0, 16);
  // An S-curve lifts the land by up to 190, steepest at x 390, and beyond 610 it falls again, by
  // about 202 at the right edge. The limit of 0 is needed because a negative number raised to 1.3
  // is NaN, which would spoil the path.
  const ground: Ground = (x) =>
    515 + roll(x) - 190 / (1 + Math.exp((390 - x) / 85)) + Math.max(0, x - 610) ** 1.3 * 0.22;
  const dark = mixColors(light.trees, light.nearHills, 0.25);
  const pavilion = `<path d="M-27-2V-40M27-2V-40M-11-2V-38M11-2V-38" stroke="${dark}" stroke-width="5"/><path d="M-48-36Q-16-48 0-78 16-48 48-36 40-34 36-30H-36Q-40-34-48-36z" fill="${mixColors(dark, '#C5523C', 0.45)}"/><path d="M-33-5H33V3H-33z" fill="${dark}"/>`;
  // Treads 15 wide at every 20, from x 60 to 595, where they meet the pavilion at 598.
  const steps = Array.from({ length: 27 }, (_, step) => {
    const x = 60 + step * 20;
    return `M${x} ${round(ground(x) + 9)}h15`;
  });
  // The farther up the ridge, the smaller: 118, 109 and 100.
  const spots = [215, 325, 425].map((x, person): Spot => [x, ground(x) + 8, 118 - person * 9]);
  // The pavilion is drawn before the land, which then hides its lowest 3 units.
  return [
    drawSky(stage),
    drawHills(stage, { y: 500, rise: 270, count: 5 }),
    place(598, ground(598) + 3, 1.15, pavilion),
    shape(outline(ground), [mixColors(light.ground, light.sun, 0.25), light.ground, light.trees]),
    line(steps.join(''), mixColors('#EFE3C8', light.ground, 0.25), 6),
    repeat(9, (index) => {
      // Five trees on the left and four on the right, clear of the people between 215 and 425.
      // Their feet sink with the index, so later trees stand nearer.
      const x = index < 5 ? random.between(-10, 150) : random.between(670, 810);
      return drawTree(stage, x, ground(x) + 22 + index * 5, random.between(90, 150));
    }),
    drawGroup(stage, figure, spots),
  ].join('');
}

/** People on a summit above the clouds. */
export function drawSummit(stage: Stage): string {
  const { random, light, sun } = stage;
  const shade = mixColors(light.sky[1], mixColors(light.sky[0], light.farHills, 0.5), 0.6);
  // Draws its shift once per bank, so banks differ while the edge of each stays consistent from
  // point to point.
  const drawCloudBank = (y: number) => {
    const shift = random.between(0, 300);
    // The absolute value folds the waves into round humps with sharp dips between them, up to 42
    // above y.
    const bumps: Ground = (x) =>
      y - 26 * Math.abs(Math.sin((x + shift) / 62)) - 16 * Math.abs(Math.sin((x - shift) / 29));
    return shape(outline(bumps, y + 130), [mixColors('#FFFFFF', light.sun, 0.5), shade]);
  };
  // Highest around x 400, near y 488, and out of the picture about 330 to either side. The
  // absolute value keeps the base of the fractional power from being negative.
  const rock: Ground = (x) =>
    488 + Math.abs(x - 400) ** 1.6 * 0.0105 + 6 * Math.sin(x / 17) * Math.sin(x / 41);
  const stone = mixColors(light.trees, '#6E6A66', 0.3);
  // Cloud banks come before and after the middle mountains, so that these rise out of them. The
  // rock follows the last bank and covers it.
  return [
    drawSky(stage),
    drawHills(stage, { y: 360, rise: 120, count: 2, isWooded: false }),
    drawCloudBank(338),
    shape(outline(mountainGround(random, 430, 110), 470), [light.nearHills, shade]),
    drawCloudBank(400),
    drawCloudBank(455),
    drawCloudBank(520),
    glow(sun.x, sun.y, 420, light.sun, 0.4),
    shape(outline(rock), [
      mixColors(stone, light.sun, 0.3),
      stone,
      mixColors(stone, '#000000', 0.3),
    ]),
    line(
      'M250 534l60-14 34 20M420 506l46 30 70-4M330 580l90-26 60 18M140 580l50-22',
      mixColors(stone, '#000000', 0.25),
      4,
      'opacity=".6"',
    ),
    drawGroup(stage, 'winner', [
      [305, rock(305) + 6, 176],
      [500, rock(500) + 6, 170],
    ]),
    drawGroup(stage, 'walker', [[402, rock(402) + 8, 176]]),
  ].join('');
}

/** The lake and its dam, seen from a rock on the hill. */
export function drawOverlook(stage: Stage): string {
  const { random, light } = stage;
  const water = mixColors(light.sky[1], light.sky[0], 0.4);
  const green = mixColors(light.nearHills, light.ground, 0.4);
  // The middle of the waterline and half the width. The pale ellipse below an island marks its
  // edge on the water.
  const islands = [
    [300, 372, 34],
    [420, 398, 22],
    [250, 420, 26],
  ].map(
    ([x = 0, y = 0, size = 0]) =>
      `<ellipse cx="${x}" cy="${y + 3}" rx="${size * 1.15}" ry="${size * 0.2}" fill="#fff" opacity=".5"/>${shape(`M${x - size} ${y}q${size * 0.3}-${size * 0.6} ${size * 0.8}-${size * 0.5} ${size * 0.8}-${size * 0.2} ${size * 1.2} ${size * 0.5}z`, green)}`,
  );
  // Towers go up by 8 to 44 from y 322 and then down by 50, so their lower ends always pass the
  // shoreline. The water drawn next covers that part and leaves an even edge.
  const towers = repeat(
    22,
    (index) => `M${190 + index * 19} 322v-${round(random.between(8, 44))}h11v50h-11z`,
  );
  // High on the left, about 413 at the edge, low in the middle and up again to about 465 on the
  // right. The gap between the two shoulders keeps the lake in view.
  const hill: Ground = (x) =>
    565 -
    155 / (1 + Math.exp((x - 235) / 60)) -
    100 / (1 + Math.exp((600 - x) / 28)) +
    4 * Math.sin(x / 13);
  return [
    drawSky(stage),
    drawHills(stage, { y: 330, rise: 120, count: 3, isWooded: false }),
    shape(towers, mixColors(light.farHills, light.nearHills, 0.45), 'opacity=".55"'),
    shape('M0 322H800V600H0z', [light.sky[2], water, mixColors(water, light.nearHills, 0.45)]),
    line('M-10 352Q300 330 520 352T810 402', green, 5),
    line(
      'M-10 347Q300 325 520 347T810 395',
      mixColors(green, light.sun, 0.2),
      9,
      'stroke-dasharray="1 13"',
    ),
    islands.join(''),
    line(
      repeat(
        16,
        () =>
          `M${round(random.between(150, 700))} ${round(random.between(365, 520))}h${round(random.between(14, 50))}`,
      ),
      '#fff',
      2,
      'opacity=".4"',
    ),
    place(
      655,
      hill(655) + 4,
      1.5,
      `<path d="M-9 8L-7-60H7L9 8zM-10-62H10L7-72H-7zM-6-74H6L4-96H-4zM-6-98H6L0-112zM-1-108H1V-132H-1z" fill="${mixColors('#A8683F', light.trees, 0.35)}"/><path d="M-10-14H10M-9-32H9M-8-48H8" stroke="#000" opacity=".25" stroke-width="3"/>`,
    ),
    shape(outline(hill), [mixColors(light.ground, light.sun, 0.2), light.trees]),
    drawTrees(stage, (x) => hill(x) + 12, { size: 110, count: 12, depth: 50 }),
    drawGroup(stage, 'sitter', [[250, hill(250) + 6, 150]]),
    drawGroup(stage, 'hiker', [[158, hill(158) + 8, 140]]),
  ].join('');
}

/** Rows of tea bushes along a slope, people picking between them. */
export function drawTerraces(stage: Stage): string {
  const { random } = stage;
  // Only the bushes use this light. Sky, hills and the trees on the crest keep the stage's own, so
  // autumn still shows around the tea.
  const light = keepGreen(stage.light);
  const green = mixColors(light.ground, '#43B05C', 0.55);
  const crest = rollingGround(random, 392, 62);
  // One position for each of the rows 4, 5 and 6.
  const pickers = [250, 390, 545].map((x) => x + random.between(-30, 30));
  const rows = repeat(9, (row) => {
    // The gaps widen towards the viewer: row 0 lies 8 below the crest, row 1 19.5 and row 8 240.
    const drop = 8 + row * 9 + row ** 2 * 2.5;
    const size = 9 + row * 4.4;
    const hedge = Array.from({ length: 43 }, (_, step) => {
      const x = step * 20 - 20;
      // Each row gives up another 5 percent of the crest's shape in favour of a level line at 392,
      // so near rows are flatter. Row 8 keeps 60 percent. The small wave is shifted by the row, so
      // that the bumps don't line up.
      return `${x} ${round(crest(x) * (1 - row * 0.05) + 392 * row * 0.05 + drop + 3 * Math.sin(step * 2.4 + row))}`;
    });
    const path = `M${hedge.join('L')}`;
    const color = mixColors(green, light.trees, 0.12 + row * 0.03);
    // Outside rows 4 to 6 the index misses the list and gives undefined, so nobody is drawn.
    // Positions start at 220, so a real one is never mistaken for missing.
    const x = pickers[row - 4];
    const person = x
      ? drawGroup(stage, 'picker', [[x, crest(x) + drop + 42, 90 + row * 9]], row === 5)
      : '';
    // The picker comes first, so that the hedge hides their legs. Over that go a dark line moved
    // down, the hedge itself and a dashed bright line moved up, which together make it look round.
    return [
      person,
      line(
        path,
        mixColors(color, light.trees, 0.55),
        size,
        `transform="translate(0 ${round(size * 0.32)})"`,
      ),
      line(path, color, size),
      line(
        path,
        mixColors(color, '#E6F58A', 0.42),
        size * 0.34,
        `transform="translate(0-${round(size * 0.26)})" stroke-dasharray="${round(size * 0.5)} ${round(size * 0.62)}"`,
      ),
    ].join('');
  });
  return [
    drawSky(stage),
    drawHills(stage, { y: 400, rise: 200 }),
    drawTrees(stage, (x) => crest(x) - 4, { size: 90, count: 10, depth: 8 }),
    shape(outline(crest), mixColors(green, light.trees, 0.55)),
    rows,
  ].join('');
}
