/*
 * Composes the pictures of badminton, climbing, cycling and running by joining layers from back to
 * front, with people placed between the things behind and before them. The hall, the court, and
 * the boulder wall use fixed colours and take only random choices from the stage, while cliff,
 * road and track also follow its light. Perspective is mostly written into fixed coordinates, so
 * lines that belong together, such as a court and its markings, have to be changed together. The
 * group drawing comes from the hills motif, the lake behind the road from the water motif.
 */
import { drawHills, drawSky, repeat, type Stage } from '../land.ts';
import { glow, line, mixColors, place, round, shape } from '../svg.ts';
import { drawGroup } from './hills.ts';
import { drawLake } from './water.ts';

/**
 * Floor and court colour, picked as a pair so that they match.
 */
const courtColors = [
  ['#0E7F5C', '#16A878'],
  ['#1E5F98', '#2E86C8'],
] as const;

/** Doubles in the hall. */
export function drawMatch(stage: Stage): string {
  const { random } = stage;
  const [floor, court] = random.pick(courtColors);
  // Lamps are 70 long, so the glow for lamp 0 at x 105 sits on the middle of the line from 70 to
  // 140.
  const lamps = repeat(5, (lamp) => `M${70 + lamp * 150} 62h70`);
  // The far pair is drawn before the net and the near pair after it, so the net crosses the former
  // and is covered by the latter. The court's outline appears twice with the same points, as fill
  // and as white line.
  return [
    shape('M0 0H800V330H0z', ['#24343F', '#4C6472', '#7A929C']),
    line(
      repeat(9, (beam) => `M${beam * 100} 0V330`),
      '#1C2A33',
      5,
      'opacity=".35"',
    ),
    line(lamps, '#FFF8E0', 12),
    repeat(5, (lamp) => glow(105 + lamp * 150, 62, 130, '#FFF3CC', 0.5)),
    shape('M0 292H800V332H0z', '#D7A866'),
    shape('M0 328H800V600H0z', [mixColors(floor, '#FFFFFF', 0.2), floor]),
    shape('M190 362H610L790 620H10z', court),
    line(
      'M190 362H610L790 620H10zM400 362V460M152 416H648M400 512V600M88 508H712',
      '#fff',
      5,
      'opacity=".9"',
    ),
    drawGroup(stage, 'player', [[405, 424, 118]]),
    drawGroup(stage, 'player', [[630, 416, 114]], true),
    `<path d="M92 372H708V436H92z" fill="#fff" opacity=".2"/>`,
    line(
      `${repeat(39, (thread) => `M${100 + thread * 16} 372V436`)}M92 388H708M92 404H708M92 420H708`,
      '#fff',
      1.2,
      'opacity=".45"',
    ),
    line('M92 370H708', '#fff', 8),
    line('M90 366V484M710 366V484', '#26303A', 8),
    drawGroup(stage, 'player', [[250, 574, 200]]),
    drawGroup(stage, 'player', [[560, 580, 206]], true),
    place(410, 212, 0.42, shuttlecock, { turn: 150 }),
    line('M392 232Q350 268 318 330', '#fff', 3, 'stroke-dasharray="3 12" opacity=".8"'),
  ].join('');
}

/**
 * The origin lies where the feathers meet the cork, with the feathers pointing up. Functions above
 * can use this constant because they read it only when called, after the module has loaded.
 */
const shuttlecock =
  '<path d="M-17 0L-46-84Q0-104 46-84L17 0z" fill="#fff"/><path d="M-9 0L-24-91M0 0V-95M9 0L24-91M-35-50Q0-62 35-50M-27-26Q0-34 27-26" fill="none" stroke="#B4C8C4" stroke-width="3"/><path d="M-19-2H19V6A19 19 0 0 1-19 6z" fill="#F2DFB6"/><path d="M-19-4h38v7h-38z" fill="#14A87A"/>';

/** The court from above, a racket put down for a moment. */
export function drawCourt({ random }: Stage): string {
  const [floor, court] = random.pick(courtColors);
  // Turns the fill and the lines as one piece, since both are drawn into the same placed group.
  const turn = random.integer(-24, -12);
  // The head is centred on the origin and the handle runs down from it. The shadow comes first,
  // moved to the lower right.
  const racket = `<ellipse cx="22" cy="24" rx="92" ry="116" fill="#000" opacity=".16"/><path d="M-6 108h12v130H-6z" fill="#F2F5F3"/><path d="M-11 190h22v92a11 11 0 0 1-22 0z" fill="#222"/><ellipse rx="84" ry="108" fill="#fff" fill-opacity=".14" stroke="#FF7A5C" stroke-width="13"/>${line('M-60-70V70M-36-94V94M-12-104V104M12-104V104M36-94V94M60-70V70M-72-48H72M-80-24H80M-82 0H82M-80 24H80M-72 48H72', '#fff', 2, 'opacity=".75"')}`;
  // The shadow is part of the placed piece, so it turns along with the shuttlecock.
  const shuttle = (x: number, y: number, size: number, angle: number) =>
    place(
      x,
      y,
      size,
      `<ellipse cx="26" cy="-26" rx="44" ry="40" fill="#000" opacity=".14"/>${shuttlecock}`,
      { turn: angle },
    );
  // The court reaches 480 to either side of the centre, more than half the picture's width, so
  // that its ends stay out of view even when turned.
  return [
    shape('M0 0H800V600H0z', floor),
    place(
      400,
      300,
      1,
      `${shape('M-480-230H480V230H-480z', court)}${line('M-480-230H480V230H-480zM-480-186H480M-480 186H480M-130-230V230M130-230V230M-480 0H-130M130 0H480', '#fff', 7)}`,
      { turn },
    ),
    place(320, 290, 1.08, racket, { turn: 38 }),
    shuttle(560, 210, 1.05, random.integer(20, 60)),
    shuttle(610, 420, 0.95, random.integer(100, 160)),
    glow(180, 60, 520, '#FFFFFF', 0.22),
  ].join('');
}

const holdColors = ['#14C98A', '#FFB82E', '#FF6B57', '#2F8FE0', '#F26D9B'] as const;

/** Coloured holds on the boulder wall in town. */
export function drawWall(stage: Stage): string {
  const { random } = stage;
  // Draws one form twice: a dark copy moved by 4 and 7 as its shadow, then the coloured one.
  // Colour, form, scale and turn are drawn anew for each hold.
  const hold = (x: number, y: number) => {
    const color = random.pick(holdColors);
    const form = random.pick([
      'M-20 4Q-22-16 2-16T22 2 0 15-20 4z',
      'M-14 12L-18-8 2-17 19-4 10 13z',
      'M-24 2Q-14-12 4-9T25 4Q10 13-24 2z',
    ]);
    return place(
      x,
      y,
      random.between(0.8, 1.5),
      `${shape(form, '#000', 'opacity=".2" transform="translate(4 7)"')}${shape(form, [mixColors(color, '#FFFFFF', 0.25), color])}`,
      { turn: random.integer(0, 360) },
    );
  };
  // The 40 holds start from a grid of 8 columns and 5 rows and stray by up to 28 and 30. Index 13
  // is column 5 of row 1, so it starts from x 545 and y 154. The mat comes after the climber and
  // before the person standing on it.
  return [
    shape('M0 0H800V600H0z', ['#F0E6D4', '#DCCBB0']),
    shape('M0 0H250L190 330 300 600H0z', '#E3D3B8'),
    shape('M560 0H800V600H500L610 290z', '#C9B595'),
    shape('M250 0H560L610 290 400 250 190 330z', '#F7EFE0'),
    repeat(40, (index) =>
      hold(
        60 + (index % 8) * 97 + random.between(-28, 28),
        50 + (index >> 3) * 104 + random.between(-30, 30),
      ),
    ),
    drawGroup(stage, 'climber', [[385, 400, 235]]),
    shape('M0 548H800V600H0z', ['#2E6C8F', '#1F4F6E']),
    drawGroup(stage, 'winner', [[575, 576, 200]]),
    glow(300, 40, 480, '#FFFFFF', 0.35),
  ].join('');
}

/** Real rock, high above the fields. */
export function drawCliff(stage: Stage): string {
  const { random, light } = stage;
  const stone = mixColors('#D6A078', light.nearHills, 0.18);
  // Twelve points from y -8 to 608, so the rock's edge runs past the top and bottom of the
  // picture. It stays between x 355 and 455.
  const edge = Array.from({ length: 12 }, (_, step) => ({
    x: 405 + 34 * Math.sin(step * 1.9) + random.between(-16, 16),
    y: step * 56 - 8,
  }));
  // Slabs that end farther and farther left, each laid over the one before, alternately darker and
  // lighter. Only the first follows the edge exactly; the others stray from it by up to 34, so
  // that the steps look broken.
  const facets = [0, 70, 165, 270].map((inset, facet) => {
    const points = edge.map(
      ({ x, y }) => `${round(x - inset - (facet ? random.between(-34, 34) : 0))} ${round(y)}`,
    );
    return shape(
      `M-20-8L${points.join('L')}L-20 610z`,
      mixColors(stone, facet % 2 ? '#FFE9CC' : '#6B4436', 0.08 + facet * 0.07),
    );
  });
  // Cracks start no farther right than 350, left of the edge's smallest x of 355, so they begin on
  // the rock.
  const cracks = repeat(
    12,
    () =>
      `M${round(random.between(20, 350))} ${round(random.between(0, 560))}l${round(random.between(-20, 20))} ${round(random.between(20, 46))} ${round(random.between(-16, 26))} ${round(random.between(14, 40))}`,
  );
  // The rope is drawn before the climber, who covers its upper part.
  return [
    drawSky(stage),
    drawHills(stage, { y: 520, rise: 250, count: 5 }),
    shape('M0 515H800V600H0z', [mixColors(light.ground, '#E9D36A', 0.35), light.ground]),
    line(
      'M380 545H800M380 572H800M560 515L500 600M690 515L720 600',
      mixColors(light.ground, light.trees, 0.5),
      3,
      'opacity=".5"',
    ),
    ...facets,
    line(cracks, mixColors(stone, '#4A2C22', 0.5), 3, 'opacity=".5"'),
    line('M396 236V620', '#F5B93A', 5),
    drawGroup(stage, 'climber', [[392, 330, 215]]),
  ].join('');
}

/** Over the handlebar, down the road. */
export function drawRide(stage: Stage): string {
  const { random, light } = stage;
  const asphalt = mixColors('#5D6770', light.trees, 0.3);
  const tape = random.pick(['#E8624C', '#26303A', '#14A87A']);
  // Goes from the lake and road to the rider ahead, then to the handlebar and, last, the hands
  // holding it. The tape is 27 wide on a dark line of 30, which leaves a rim of 1.5 on both sides.
  return [
    drawLake(stage, 330),
    shape('M-10 345Q180 322 408 330L390 620H-10z', [
      mixColors(light.ground, light.sun, 0.2),
      light.ground,
      light.trees,
    ]),
    shape('M396 330H420L760 620H80z', [mixColors(asphalt, light.sun, 0.35), asphalt]),
    line('M408 338V352M407 366V388M406 408V440M404 464V510', '#fff', 7, 'opacity=".85"'),
    line('M396 332L100 600M420 332L740 600', '#fff', 4, 'opacity=".6"'),
    repeat(6, (post) => {
      // Squaring crowds the posts in the distance: 0, 0.04, 0.16, 0.36, 0.64 and 1.
      const nearness = (post / 5) ** 2;
      // The nearest post stands at x 762 and y 580, 92 high and 15 wide; the farthest is 12 high
      // and 3 wide.
      return line(
        `M${round(432 + nearness * 330)} ${round(340 + nearness * 240)}v-${round(12 + nearness * 80)}`,
        '#F4EFE2',
        3 + nearness * 12,
      );
    }),
    place(452, 424, 0.85, rider(random.pick(['#FF6B57', '#FFB82E', '#2F8FE0']))),
    line('M240 620Q150 560 176 500T270 476H530Q598 470 624 500T560 620', '#1C2328', 30),
    line('M240 620Q150 560 176 500T262 476M538 476Q598 470 624 500T560 620', tape, 27),
    line('M400 476V640', '#2B343B', 40),
    '<rect x="356" y="420" width="88" height="72" rx="14" fill="#14191D"/><rect x="364" y="428" width="72" height="50" rx="7" fill="#CFEFDD"/><path d="M372 466l16-18 12 9 12-18 16 27z" fill="#14A87A"/>',
    line('M150 640Q140 560 172 524M650 640Q660 560 628 524', '#EFB68E', 46) +
      line('M166 540Q160 512 196 500M634 540Q640 512 604 500', '#26303A', 50),
  ].join('');
}

/** A cyclist ahead, from behind. */
const rider = (jacket: string) =>
  `<ellipse rx="24" ry="4" fill="#0B1F24" opacity=".3"/><path d="M0 0V-40" stroke="#20262B" stroke-width="6" stroke-linecap="round"/>${line('M-5-52L-9-30L-6-12M5-52L10-34L7-20', '#26303A', 8)}<path d="M-14-86Q0-96 14-86L10-48H-10z" fill="${jacket}"/>${line('M-13-84L-22-66M13-84L22-66', jacket, 7)}<path d="M-9-98a9 10 0 0 1 18 0q-9 5-18 0z" fill="${jacket}"/>`;

/** Eight lanes in the evening light. */
export function drawTrack(stage: Stage): string {
  const { random, light } = stage;
  // Sunset doesn't count here, unlike in the camp, so the floodlights come on only at dusk and at
  // night.
  const isDark = light.name === 'night' || light.name === 'dusk';
  const red = mixColors('#D2573F', light.trees, isDark ? 0.3 : 0.08);
  // Nine lines bound eight lanes. They are 20 apart at y 352 and 190 apart at 620, so the outer
  // ones run from 320 to -360 and from 480 to 1160, the same corners as the red shape.
  const lanes = repeat(
    9,
    (lane) => `M${round(400 + (lane - 4) * 20)} 352L${round(400 + (lane - 4) * 190)} 620`,
  );
  const seats = repeat(4, (row) =>
    line(
      `M0 ${268 + row * 20}H800`,
      random.pick(['#E9B44C', '#4A9BD9', '#DDE4E4']),
      9,
      'stroke-dasharray="5 14" opacity=".6"',
    ),
  );
  // Labels only lanes 3 to 6, the four in the middle, as the outer lanes have mostly left the
  // picture at this height.
  const numbers = repeat(
    4,
    (lane) =>
      `<text x="${115 + lane * 188}" y="584" font-size="64" font-weight="800" font-family="sans-serif" fill="#fff" opacity=".85" text-anchor="middle">${lane + 3}</text>`,
  );
  // The glow lies between pole and lamps, so the lamps stay bright on top of it.
  const mast = (x: number) =>
    line(`M${x} 340V90`, '#51616B', 7) +
    (isDark ? glow(x, 84, 190, '#FFF6D0', 0.8) : '') +
    line(`M${x - 30} 76h60M${x - 30} 94h60`, '#FFFDF0', 11);
  // The masts end at y 340, where the grass drawn after them begins. The runners are listed from
  // the farthest to the nearest, growing from 108 to 190.
  return [
    drawSky(stage),
    shape('M-10 250Q400 190 810 250V350H-10z', [
      mixColors('#8FA3AE', light.nearHills, 0.5),
      mixColors('#5D717D', light.nearHills, 0.5),
    ]),
    seats,
    mast(120),
    mast(680),
    shape('M0 340H800V620H0z', [mixColors('#3FA869', light.ground, 0.4), light.ground]),
    shape('M320 352H480L1160 620H-360z', [mixColors(red, light.sun, 0.25), red]),
    line(lanes, '#fff', 4, 'opacity=".85"'),
    numbers,
    drawGroup(stage, 'runner', [
      [520, 432, 108],
      [400, 470, 140],
      [265, 530, 190],
    ]),
  ].join('');
}
