/*
 * Builds two water landscapes as strings of SVG markup, painted back to front so that later pieces
 * cover earlier ones. In each scene the ragged shapes are worked out from the stage's random
 * source first, and then everything is joined in painting order. The brook hangs on one function
 * that turns a nearness into a position and width, which its boulders, foam and hikers share. The
 * waterfall uses fixed coordinates with random edges. Both scenes set their figures on boulders
 * from the same helper.
 */
import { drawHills, drawSky, drawTrees, repeat, rollingGround, type Stage } from '../land.ts';
import { glow, line, mixColors, place, round, shape } from '../svg.ts';
import { drawGroup, drawMeadow, drawWay, type Spot, windingWay } from './hills.ts';

const boulder = (color: string) =>
  shape('M-30 10Q-36-10-16-20T18-17Q37-8 31 10z', [mixColors(color, '#FFFFFF', 0.28), color]) +
  shape('M-22-6Q-18-15-6-16T12-14Q2-8-22-6z', '#fff', 'opacity=".25"');

/**
 * The third value of a spot is roughly the width in picture units: the boulder path is about 70
 * units wide, so size 120 gives a scale of 2 before the random 0.85 to 1.15. The path's flat base
 * lies 10 units below its origin, so a stone reaches a little below the y of its spot.
 */
function drawBoulders({ random, light }: Stage, spots: readonly Spot[]): string {
  return spots
    .map(([x, y, size]) =>
      place(
        x + random.between(-8, 8),
        y,
        (size * random.between(0.85, 1.15)) / 60,
        boulder(mixColors('#8D9C98', light.trees, random.between(0.15, 0.5))),
      ),
    )
    .join('');
}

/** A brook between boulders, the group beside it. */
export function drawBrook(stage: Stage): string {
  const { random, light } = stage;
  const ground = rollingGround(random, 405, 28);
  const way = windingWay({ x: 440, y: ground(440) + 2 }, 50, 640);
  // Stones alternate between the left and right bank, 0.56 of the width from the middle and so
  // just past the edge. Nearness runs from 0.1 to about 0.9 and size from about 24 to 92; going
  // far to near lets closer stones overlap farther ones.
  const banks = Array.from({ length: 18 }, (_, index): Spot => {
    const nearness = 0.1 + (index / 18) * 0.85;
    const { x, y, width } = way(nearness);
    return [x + (index % 2 ? 0.56 : -0.56) * width, y, 16 + 84 * nearness];
  });
  // A ripple starts at most 0.3 of the width right of the middle and is 0.12 long, so it ends by
  // 0.42 and stays within the water.
  const foam = repeat(30, () => {
    const { x, y, width } = way(random.between(0.2, 1));
    return `M${round(x + random.between(-0.4, 0.3) * width)} ${round(y)}q${round(width * 0.05)}-4 ${round(width * 0.12)} 0`;
  });
  // One point anchors both hikers and the two extra stones, whose tops come out near the hikers'
  // own y values.
  const { x, y } = way(0.52);
  return [
    drawSky(stage),
    drawHills(stage, { y: 420, rise: 240 }),
    drawMeadow(stage, ground),
    drawTrees(stage, ground, { size: 200, count: 20, depth: 70 }),
    drawWay(way, [
      mixColors('#E6FFF7', light.sky[1], 0.3),
      mixColors('#6FD3CB', light.sky[0], 0.25),
      mixColors('#1F9A9C', light.trees, 0.25),
    ]),
    line(foam, '#fff', 3, 'opacity=".7"'),
    drawBoulders(stage, [...banks, [x - 50, y + 14, 46], [x + 42, y + 40, 56]]),
    drawGroup(stage, 'hiker', [
      [x - 50, y + 2, 112],
      [x + 42, y + 25, 128],
    ]),
  ].join('');
}

/** The pool under a waterfall. */
export function drawWaterfall(stage: Stage): string {
  const { random, light } = stage;
  const stone = mixColors('#6F7F7C', light.trees, 0.35);
  // The nine edge points run from y 60 to 428 and lean outwards by 5 a step. They are drawn once
  // per call, so the three layers repeat the same ragged edge, each moved further out and 14
  // lower.
  const cliff = (side: 1 | -1) => {
    const edges = Array.from(
      { length: 9 },
      (_, step) =>
        `L${round(400 + side * (64 + random.between(0, 30) + step * 5))} ${60 + step * 46}`,
    );
    return [0, 90, 190].map((inset, layer) =>
      shape(
        `M${400 + side * 70} 60${edges.join('')}L${400 + side * 450} 440V-20H${400 + side * 150}z`,
        mixColors(stone, layer % 2 ? '#FFFFFF' : '#0B2A2A', 0.1 + layer * 0.09),
        `transform="translate(${side * inset} ${layer * 14})"`,
      ),
    );
  };
  const threads = repeat(26, () => {
    const x = random.between(345, 455);
    return `M${round(x)} ${round(random.between(60, 260))}v${round(random.between(60, 170))}`;
  });
  const turf = 'M-20 62Q90 34 200 58T318 74M820 58Q690 40 590 60T482 74';
  const vines = repeat(46, (index) => {
    const x = index % 2 ? random.between(-10, 316) : random.between(484, 810);
    return `M${round(x)} 74v${round(random.between(6, 46))}`;
  });
  // The cliffs follow the falling water so they can cover its sides, and the pool follows both to
  // hide their lower ends; threads may reach y 430.
  return [
    drawSky(stage),
    drawHills(stage, { y: 150, rise: 110, count: 2 }),
    shape('M320 50H480L500 450H300z', [
      '#FFFFFF',
      mixColors('#BDEBE6', light.sky[1], 0.3),
      '#FFFFFF',
    ]),
    line(threads, mixColors('#7CCFCB', light.nearHills, 0.15), 4, 'opacity=".55"'),
    ...cliff(-1),
    ...cliff(1),
    line(vines, mixColors(light.ground, light.trees, 0.5), 9),
    shape('M-20 26Q150-4 300 40L322 80H-20zM820 20Q650-4 500 40L478 80H820z', [
      mixColors(light.ground, light.sun, 0.2),
      mixColors(light.ground, light.trees, 0.3),
    ]),
    drawTrees(stage, () => 52, { size: 130, count: 14, depth: 12 }),
    line(turf, mixColors(light.ground, light.trees, 0.3), 34),
    shape('M-20 428Q400 396 820 428V620H-20z', [
      mixColors('#C9FBF1', light.sky[2], 0.3),
      mixColors('#3DBDB9', light.sky[0], 0.2),
      mixColors('#13777E', light.trees, 0.3),
    ]),
    repeat(
      3,
      (ring) =>
        `<ellipse cx="400" cy="${428 + ring * 9}" rx="${120 + ring * 62}" ry="${13 + ring * 9}" fill="none" stroke="#fff" stroke-width="${5 - ring}" opacity="${0.7 - ring * 0.18}"/>`,
    ),
    glow(400, 420, 130, '#FFFFFF', 0.9),
    drawBoulders(stage, [
      [110, 470, 130],
      [20, 520, 190],
      [690, 462, 120],
      [790, 520, 190],
      [268, 528, 92],
      [520, 548, 104],
    ]),
    drawGroup(stage, 'winner', [[268, 508, 140]]),
    drawGroup(stage, 'hiker', [[520, 526, 146]], true),
  ].join('');
}
