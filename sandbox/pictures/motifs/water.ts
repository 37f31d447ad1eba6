/*
 * Builds SVG markup for pictures on and beside water. drawLake is the base layer that the
 * paddlers, the reeds and the road put first, with a shore height that suits them, while the
 * boards seen from above paint their own water. The parts are joined in painting order, so a later
 * part covers an earlier one. Random numbers come from the stage's shared generator, so adding or
 * moving a call changes which numbers the later parts get.
 */
import { dressGroup } from '../figures.ts';
import {
  drawHills,
  drawSky,
  drawTrees,
  drawWater,
  type Ground,
  outline,
  repeat,
  type Stage,
} from '../land.ts';
import { circle, line, mixColors, place, round, shape } from '../svg.ts';
import { drawGroup, drawMeadow } from './hills.ts';

/** Hills around a lake, with the foreground. */
export function drawLake(stage: Stage, shore = 350): string {
  // Kept in a variable because the markup is used twice, as the hills themselves and as input for
  // the water. The second copy loses its gradient definitions, as their ids would otherwise occur
  // twice; its references still find those in the first copy.
  const hills = drawHills(stage, { y: shore, rise: 190 });
  return (
    drawSky(stage) +
    hills +
    drawWater(stage, shore, hills.replaceAll(/<(radial|linear)Gradient.*?<\/\1Gradient>/g, ''))
  );
}

export function drawPaddlers(stage: Stage): string {
  const { random } = stage;
  // From far to near: the sizes 52, 138 and 190 grow with the y values 386, 428 and 540, so nearer
  // paddlers overlap farther ones.
  return [
    drawLake(stage),
    drawGroup(stage, 'paddler', [[random.between(505, 525), 386, 52]], true),
    drawGroup(stage, 'paddler', [[random.between(375, 410), 428, 138]]),
    drawGroup(stage, 'paddler', [[random.between(140, 158), 540, 190]]),
  ].join('');
}

/** Boards from high above, on clear water. */
export function drawBoards({ random, light }: Stage): string {
  const water = mixColors('#27B3B8', light.sky[0], 0.3);
  // All 46 ripples form one path, so its opacity applies once and crossings don't get brighter.
  // The minus signs in the template also separate numbers, so the values after them must stay
  // positive.
  const caustics = repeat(46, () => {
    const [x, y] = [random.between(-40, 800), random.between(-20, 600)];
    return `M${round(x)} ${round(y)}q${round(random.between(14, 34))}-${round(random.between(8, 20))} ${round(random.between(40, 80))} 0t${round(random.between(30, 60))}-4`;
  });
  const boards = [
    [275, 235, -24],
    [455, 370, 12],
    [600, 175, 40],
  ].map(([x = 0, y = 0, turn = 0], index) => {
    // The first outfit colours the person and the paddle blade, the second the board.
    const wear = dressGroup(random, 2);
    const [first, second] = wear;
    if (!first || !second) return '';
    // Drawn around 0 0, with the person in the same coordinates, so that both can be placed
    // together.
    const board = 'M0-150Q40-120 40-10T26 140Q0 152-26 140T-40-10 0-150z';
    const person = [
      line('M-10 34L-13 92M10 34L14 92', first.trousers, 15),
      line('M-20-22L-44 6L-34 36M20-22L50-34L62-6', '#EFB68E', 10),
      `<rect x="-24" y="-34" width="48" height="72" rx="20" fill="${first.jacket}"/><rect x="-15" y="-20" width="30" height="38" rx="8" fill="#000" opacity=".13"/>`,
      circle(0, -42, 17, '#2B2320'),
      `<path d="M-17-42a17 17 0 0 1 34 0q-17 8-34 0z" fill="${first.pack}"/>`,
      line('M36 62L72-96', '#F6E7C8', 5),
      `<ellipse cx="75" cy="-112" rx="10" ry="24" transform="rotate(13 75-112)" fill="${first.pack}"/>`,
    ].join('');
    // The shadow is the board's own outline moved by 20 26, and has to come before the board.
    const drawing = [
      shape(board, '#06474F', 'transform="translate(20 26)" opacity=".3"'),
      shape(board, mixColors(second.jacket, '#FFFFFF', 0.25)),
      line('M0-136V130', '#fff', 5, 'opacity=".7"'),
      person,
    ].join('');
    return place(x, y, 0.95 - index * 0.06, drawing, { turn: turn + random.between(-10, 10) });
  });
  return [
    shape('M0 0H800V600H0z', [
      mixColors(water, '#FFFFFF', 0.28),
      water,
      mixColors(water, '#0B5A6B', 0.45),
    ]),
    shape('M-20-20H330Q290 60 180 74T70 190 -20 260z', mixColors('#F1DFB2', light.ground, 0.08)),
    line('M340-20Q298 70 186 84T80 198-20 272', '#fff', 9, 'opacity=".65"'),
    line(caustics, '#fff', 3, 'opacity=".26"'),
    ...boards,
  ].join('');
}

/**
 * The feet are at y 0, so the position given to the heron is where it stands. Its beak points
 * right.
 */
const heron =
  '<path d="M-4 0V-34M5 0V-34" stroke="#3F3A36" stroke-width="2"/><path d="M-34-34Q-12-62 8-56 14-66 8-82 4-96 16-98 24-97 24-92L42-88 23-87Q17-84 20-72 24-52 8-38-10-28-34-34z" fill="#fff"/><path d="M24-93L44-88 23-88z" fill="#E59A2F"/><path d="M-34-34Q-14-52 6-48-4-34-34-34z" fill="#D5E0DE"/>';

/** Still water between reeds, with a heron. */
export function drawReeds(stage: Stage): string {
  const { random, light } = stage;
  // The lean is drawn once because the tip must begin where the stalk ends. With x 100, foot 396,
  // rise 80 and lean 10, both meet at 110 316.
  const reed = (x: number, foot: number, rise: number) => {
    const lean = random.between(-24, 24);
    return {
      stalk: `M${round(x)} ${foot}q0-${round(rise * 0.6)} ${round(lean)}-${round(rise)}`,
      tip: `M${round(x + lean)} ${round(foot - rise)}l${round(lean * 0.14)}-${round(rise * 0.13)}`,
    };
  };
  const clump = (from: number, to: number, foot: number, rise: number, count: number) => {
    const reeds = Array.from({ length: count }, () =>
      reed(random.between(from, to), foot, rise * random.between(0.55, 1)),
    );
    // Runs from 0 at foot 380 to 1 at foot 620. Stalks thus grow from 2 to 7 wide and tips from 4
    // to 13, and the green moves towards that of the trees.
    const nearness = (foot - 380) / 240;
    const green = mixColors(mixColors(light.farHills, light.ground, 0.5), light.trees, nearness);
    return (
      line(reeds.map(({ stalk }) => stalk).join(''), green, 2 + 5 * nearness) +
      line(
        reeds.map(({ tip }) => tip).join(''),
        mixColors('#C58B4B', green, 0.25),
        4 + 9 * nearness,
      )
    );
  };
  // Level at 488 from x 560 on, and falling to the left: it passes the picture's lower edge at 600
  // near x 373, so the left side stays water.
  const bank: Ground = (x) => 488 + Math.max(0, 560 - x) * 0.6;
  // The near clumps have their feet at 620, below the picture, and come last to frame the scene.
  return [
    drawLake(stage, 372),
    clump(-20, 250, 396, 80, 60),
    clump(520, 820, 392, 70, 60),
    drawGroup(stage, 'paddler', [[330, 440, 96]]),
    clump(560, 820, 470, 160, 46),
    shape(outline(bank), [light.ground, light.trees]),
    place(560, 508, 1.35, heron, { isMirrored: true }),
    clump(-30, 190, 620, 330, 36),
    clump(650, 830, 620, 300, 30),
  ].join('');
}

/** A road along the lake. */
export function drawRoad(stage: Stage, figure: 'cyclist' | 'runner'): string {
  const { light } = stage;
  // The rail, the asphalt and the white line all derive from this curve. It starts at 448, rises
  // to 432 near x 408 and returns to about 447 at x 800.
  const edge: Ground = (x) => 448 - 16 * Math.sin(x / 260);
  const shifted =
    (drop: number): Ground =>
    (x) =>
      edge(x) + drop;
  const asphalt = mixColors('#5D6770', light.trees, 0.35);
  // Posts stand 74 apart from 10 below the edge to 14 above it, 2 higher than the rail top.
  const rail = Array.from(
    { length: 12 },
    (_, post) => `M${post * 74} ${round(edge(post * 74) + 10)}v-24`,
  );
  const railTop = Array.from(
    { length: 42 },
    (_, step) => `${step * 20} ${round(edge(step * 20) - 12)}`,
  );
  // The asphalt begins 22 below the edge, which leaves the feet of the posts at 10 uncovered.
  return [
    drawLake(stage, 345),
    drawMeadow(stage, edge),
    drawTrees(stage, edge, { size: 190, count: 9, depth: 8 }),
    line(`${rail.join('')}M${railTop.join('L')}`, mixColors('#F4F1E6', light.ground, 0.15), 4),
    shape(outline(shifted(22)), [mixColors(asphalt, light.sun, 0.2), asphalt]),
    line(
      `M${Array.from({ length: 42 }, (_, step) => `${step * 20} ${round(edge(step * 20) + 30)}`).join('L')}`,
      '#fff',
      3,
      'opacity=".7"',
    ),
    line('M-10 584Q400 566 810 590', '#FFD25A', 6, 'stroke-dasharray="50 40"'),
    drawGroup(
      stage,
      figure,
      figure === 'cyclist'
        ? [
            [570, 508, 118],
            [420, 528, 138],
            [225, 552, 160],
          ]
        : [
            [545, 512, 122],
            [415, 530, 138],
            [265, 552, 156],
          ],
    ),
  ].join('');
}
