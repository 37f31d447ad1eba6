/*
 * Builds three city scenes as strings of SVG markup: a lake with an arched bridge, a canal between
 * houses, and a row of towers across a river. Each scene derives its colours from the stage's
 * light, and the canal and the towers switch to lit windows and lamps when the light is night or
 * dusk. Shapes that have to agree, such as a deck with its railing or a tower with its windows,
 * are computed from one shared function or list. The parts are then joined from back to front.
 */
import { drawSky, drawTrees, type Ground, outline, repeat, type Stage } from '../land.ts';
import { circle, glow, line, mixColors, place, round, shape } from '../svg.ts';
import { drawGroup } from './hills.ts';
import { drawLake } from './water.ts';

/**
 * Stands on the origin, with the tip at y -150 and the foot at y 6, so the base sinks slightly
 * into the ground it is placed on. Each roof is followed by the narrower wall under it, from top
 * to bottom.
 */
const pagoda =
  'M-3-150h6l2 18h-10zM-20-128q20-4 20-8 0 4 20 8l-5 5h-30zM-13-123h26v14h-26zM-26-104q26-4 26-9 0 5 26 9l-6 5h-40zM-17-99h34v17h-34zM-32-76q32-5 32-10 0 5 32 10l-7 6h-50zM-21-70h42v20h-42zM-38-43q38-6 38-12 0 6 38 12l-8 7h-60zM-26-36h52V6h-52z';

function drawWillow({ random, light }: Stage): string {
  const green = mixColors(light.trees, light.name === 'autumn' ? '#E8B23C' : '#8FE08A', 0.6);
  // Strands hang from above the picture, from x 815 leftwards to 500. They shorten on the way: the
  // factor falls from 1 to about 0.33, so the last one is at most 98 long.
  const branches = repeat(22, (branch) => {
    const x = 815 - branch * 15;
    const length = random.between(110, 300) * (1 - branch * 0.032);
    return `M${x}-14q${round(random.between(-26, -8))} ${round(length * 0.5)} ${round(random.between(-14, 4))} ${round(length)}`;
  });
  // The same strands are drawn twice, thin and solid for the twigs, then wide and dashed for the
  // leaves. Building them again would take new random numbers and part the leaves from their
  // twigs.
  return (
    line(branches, mixColors(green, light.trees, 0.5), 2) +
    line(branches, green, 8, 'stroke-dasharray="11 9"')
  );
}

/** The lake in the city: a pagoda on the far shore, a bridge in front. */
export function drawPagoda(stage: Stage): string {
  const { light } = stage;
  const dark = mixColors(light.nearHills, light.trees, 0.7);
  const stone = mixColors('#A3978A', light.trees, 0.22);
  // A bell curve; smaller y is higher. The top is at x 590 with y 300, where the pagoda is placed,
  // and 190 to either side the ground is already down to about 339.
  const hill: Ground = (x) => 362 - 62 * Math.exp(-(((x - 590) / 190) ** 2));
  // The crown is at x 290 with y 388. The arch cut out below spans 150 to 430 and peaks at y 438,
  // so it shares that centre and leaves 50 of stone above it; moving one means moving the other.
  const deck: Ground = (x) => 500 - 112 * Math.exp(-(((x - 290) / 150) ** 2));
  // Posts are 21 high and the rail runs 20 above the same deck curve, so each post just reaches
  // into the rail.
  const posts = Array.from(
    { length: 17 },
    (_, post) => `M${30 + post * 33} ${round(deck(30 + post * 33))}v-21`,
  );
  const rail = Array.from(
    { length: 54 },
    (_, step) => `${step * 10 + 30} ${round(deck(step * 10 + 30) - 20)}`,
  );
  // The evenodd fill leaves the arch open so the lake shows through. The hikers come before the
  // posts and rail, which puts them behind the railing, and the willow comes last to hang in front
  // of everything.
  return [
    drawLake(stage, 358),
    shape(outline(hill, 362), [mixColors(light.nearHills, light.sun, 0.15), light.nearHills]),
    drawTrees(stage, (x) => Math.min(hill(x), 360), { size: 62, count: 14, depth: 2 }),
    place(590, hill(590) + 2, 1.25, shape(pagoda, dark)),
    shape(
      `${outline(deck)}M150 620V560a140 122 0 0 1 280 0V620z`,
      [mixColors(stone, light.sun, 0.25), stone, dark],
      'fill-rule="evenodd"',
    ),
    line(
      'M143 620V560a147 129 0 0 1 294 0V620',
      mixColors(stone, '#FFFFFF', 0.3),
      7,
      'opacity=".7"',
    ),
    line(
      'M136 620V560a154 136 0 0 1 308 0V620',
      dark,
      26,
      'stroke-dasharray="3 21" opacity=".35" style="stroke-linecap:butt"',
    ),
    drawGroup(stage, 'hiker', [
      [215, deck(215) + 4, 116],
      [330, deck(330) + 4, 112],
    ]),
    line(`${posts.join('')}M${rail.join('L')}`, mixColors(stone, '#FFFFFF', 0.35), 5),
    drawWillow(stage),
  ].join('');
}

/** White walls and black tiles on both sides of a canal. */
export function drawCanal(stage: Stage): string {
  const { random, light } = stage;
  const isNight = light.name === 'night' || light.name === 'dusk';
  const wall = mixColors('#FBF6EA', isNight ? light.nearHills : light.sky[1], isNight ? 0.6 : 0.18);
  const tiles = mixColors('#3B4348', light.nearHills, 0.2);
  const pane = isNight ? '#FFCE73' : mixColors('#6B4A36', light.nearHills, 0.2);
  // Row 0 is the nearest and row 3 the farthest; width, height and distance from the middle all
  // shrink with the row. The side mirrors the horizontal offsets. For row 0 on the right, near is
  // 750, far is 640 and back is 950, beyond the picture's edge. The random height is drawn once,
  // so walls, roof and windows agree.
  const house = (side: 1 | -1, row: number) => {
    const width = 200 - row * 42;
    const near = 400 + side * (350 - row * 92);
    const foot = 500 - row * 36;
    const top = foot - (290 - row * 62) * random.between(0.85, 1.05);
    const far = near - side * width * 0.55;
    const back = near + side * width;
    // The roof line steps up by 26 at the near corner. It is stroked twice, thick for the tiles
    // and thin, 6 higher, for the light on their edge.
    const steps = `M${far} ${round(top + 26)}H${near}V${round(top)}H${back}`;
    const windows = repeat(3, (index) => {
      const x = far + side * (22 + index * (width * 0.36));
      return `M${round(x)} ${round(top + 70 - row * 8)}h${side * round(width * 0.17)}v${60 - row * 12}h${side * -round(width * 0.17)}z`;
    });
    return [
      shape(`M${far} ${foot}V${round(top + 26)}H${near}V${round(top)}H${back}V${foot}z`, [
        wall,
        mixColors(wall, tiles, 0.22),
      ]),
      line(steps, tiles, 17 - row * 3),
      line(steps, mixColors(tiles, '#FFFFFF', 0.25), 3, 'transform="translate(0-6)"'),
      shape(windows, pane),
      shape(
        `M${far} ${foot - 62 + row * 12}H${back}V${foot}H${far}z`,
        mixColors('#7A4E36', light.nearHills, 0.25),
      ),
      line(
        repeat(
          4,
          (index) => `M${far + side * (16 + index * width * 0.3)} ${foot - 60 + row * 12}V${foot}`,
        ),
        isNight ? '#FFCE73' : '#3B2A22',
        3,
      ),
      isNight ? glow(far + side * 60, foot - 40, 100, '#FFB95A', 0.45) : '',
    ].join('');
  };
  // Two lanterns to a row, even indexes on the left. Index 5 is row 2 on the right: x 501, y 381,
  // size 0.56.
  const lanterns = repeat(6, (index) => {
    const side = index % 2 ? 1 : -1;
    const row = index >> 1;
    const [x, y, size] = [400 + side * (205 - row * 52), 345 + row * 18, 1 - row * 0.22];
    return (
      (isNight ? glow(x, y, 60 * size, '#FF8A4A', 0.8) : '') +
      place(
        x,
        y,
        size,
        '<path d="M0-34V-20M0 18V34" stroke="#E9B44C" stroke-width="3"/><ellipse rx="19" ry="17" fill="#E2402F"/><ellipse rx="8" ry="17" fill="#FF7A5C"/><path d="M-9-17H9M-9 17H9" stroke="#E9B44C" stroke-width="4"/>',
      )
    );
  });
  const boat =
    '<ellipse cy="12" rx="150" ry="12" fill="#0B2A33" opacity=".3"/><path d="M-150-14Q-96 12 0 12T150-14Q112 26 60 28H-60Q-112 26-150-14z" fill="#4A3328"/><path d="M-62 10Q-58-52 0-54T62 10z" fill="#2E2A2C"/><path d="M-46 10Q-42-40 0-42T46 10z" fill="#7B5B3E"/><path d="M-50-26Q0-62 50-26M-58-6Q0-44 58-6" fill="none" stroke="#57504E" stroke-width="3"/>';
  // Farthest row first, so that nearer houses cover the ones behind them.
  const houses = [3, 2, 1, 0].flatMap((row) => [house(-1, row), house(1, row)]).join('');
  const water = mixColors(light.sky[0], '#2A7F7C', 0.45);
  // The water is painted over the feet of the houses, and the quays then cover the water's
  // slanting edges. The walkers' y values, 338 to 344, follow the bridge, whose curve peaks at 346
  // with a stroke 20 thick.
  return [
    drawSky(stage),
    houses,
    line('M250 392Q400 300 550 392', mixColors('#CFC8B8', light.nearHills, 0.35), 20),
    line('M250 380Q400 286 550 380', mixColors('#EFE9DA', light.nearHills, 0.3), 5),
    shape('M340 396H460L800 520V600H0V520z', [
      mixColors(light.sky[2], water, 0.4),
      water,
      mixColors(water, light.trees, 0.5),
    ]),
    shape(
      'M340 392L0 506V540L344 402zM460 392L800 506V540L456 402z',
      mixColors('#A9A294', light.nearHills, 0.35),
    ),
    line(
      repeat(
        26,
        () =>
          `M${round(random.between(200, 570))} ${round(random.between(430, 596))}h${round(random.between(12, 56))}`,
      ),
      isNight ? '#FFCE73' : '#fff',
      3,
      'opacity=".45"',
    ),
    drawGroup(stage, 'walker', [
      [372, 344, 44],
      [410, 338, 44],
      [440, 342, 42],
    ]),
    lanterns,
    place(410, 530, 1, boat),
  ].join('');
}

/** The new town across the river. Its windows are lit in the dark. */
export function drawSkyline(stage: Stage): string {
  const { random, light } = stage;
  const isDark = light.name === 'night' || light.name === 'dusk';
  const block = isDark
    ? mixColors(light.nearHills, '#1B2C58', 0.5)
    : mixColors(light.farHills, light.nearHills, 0.45);
  const glass = isDark ? '#FFD98A' : mixColors(light.sky[2], '#FFFFFF', 0.4);
  // Rounded once here and then shared by the walls, windows and reflections, which would drift
  // apart if each made its own numbers. The bell curve adds up to 110 around x 470, so towers
  // there can reach about 230 while the outer ones stay near 50 to 120.
  const towers = Array.from({ length: 21 }, (_, index) => {
    const x = index * 40 - 12 + random.between(-6, 6);
    const rise = random.between(50, 120) + 110 * Math.exp(-(((x - 470) / 150) ** 2));
    return { x: round(x), width: round(random.between(26, 44)), rise: round(rise) };
  });
  const skyline = towers
    .map(({ x, width, rise }) =>
      shape(
        `M${x} 372v-${rise}l${round(width / 2)}-${round(rise * 0.07)} ${round(width / 2)} ${round(rise * 0.07)}v${rise}z`,
        [mixColors(block, light.sky[1], 0.12), mixColors(block, light.sky[2], 0.25)],
      ),
    )
    .join('');
  // Floors are 13 apart, counted up from y 365. A tower 200 high gets 15 floors, the top one at y
  // 183, below its wall's top at 172. About a quarter stay empty, and a row is at most the tower's
  // width less 6 on each side.
  const windows = towers
    .map(({ x, width, rise }) =>
      repeat(Math.floor(rise / 13), (floor) =>
        random.chance(0.75)
          ? `M${x + 6} ${365 - floor * 13}h${round((width - 12) * random.between(0.3, 1))}`
          : '',
      ),
    )
    .join('');
  // A streak of up to about 97 from y 380 can pass y 470, where the promenade painted later covers
  // its end.
  const reflections = towers
    .map(({ x, width, rise }) => `M${round(x + width / 2)} 380v${round(rise * 0.42)}`)
    .join('');
  const deck = mixColors('#8B5A54', light.trees, 0.4);
  // The ball's lower edge at y 370 meets the water, which starts at 371 and hides the feet of the
  // towers. The runners are listed from far to near, growing with y, so the closest is painted
  // last.
  return [
    drawSky(stage),
    skyline,
    line(windows, glass, 3, `opacity="${isDark ? 0.9 : 0.5}" style="stroke-linecap:butt"`),
    isDark ? glow(292, 326, 120, '#FFC13D', 0.6) : '',
    circle(292, 328, 42, isDark ? '#F2B33A' : '#E9C36A'),
    line(
      'M256 306Q292 320 328 306M251 328Q292 344 333 328M260 352Q292 362 324 352M292 286V370M272 292Q262 328 272 364M312 292Q322 328 312 364',
      '#9B6A22',
      1.6,
      'opacity=".6"',
    ),
    shape('M0 371H800V600H0z', [
      mixColors(block, light.sky[2], 0.35),
      mixColors(light.sky[0], block, 0.4),
    ]),
    line(reflections, glass, 9, `opacity="${isDark ? 0.32 : 0.2}" stroke-dasharray="7 6"`),
    shape('M0 470H800V620H0z', [mixColors(deck, light.sun, 0.2), deck]),
    line('M0 512H800M0 560H800', '#fff', 3, 'opacity=".35"'),
    line(
      `M0 432H800M0 450H800${repeat(21, (post) => `M${post * 40} 430V472`)}`,
      mixColors('#DDE4E4', light.nearHills, 0.5),
      4,
    ),
    repeat(3, (lamp) => {
      // Three lamps, at x 130, 400 and 670.
      const x = 130 + lamp * 270;
      return (
        line(`M${x} 480V250q0-22 34-22`, mixColors('#2A3440', light.nearHills, 0.3), 6) +
        (isDark ? glow(x + 36, 234, 100, '#FFE3A0', 0.85) : '') +
        line(`M${x + 28} 230h18`, isDark ? '#FFF6D8' : '#F4F1E6', 8)
      );
    }),
    drawGroup(stage, 'runner', [
      [560, 520, 132],
      [415, 540, 148],
      [255, 566, 164],
    ]),
  ].join('');
}
