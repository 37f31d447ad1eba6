/*
 * Composes pictures of objects lying on a surface, seen from above. A table holds each object as
 * SVG path data around its own origin, and a second table gives the surfaces their colours. The
 * exported entries are functions that wait for a stage; when one is called, it picks a surface,
 * chooses objects from its list, lays them at fixed places with a small random turn, and returns
 * the joined markup. The object drawings themselves are fixed when the module loads, so the
 * variety comes from the surface, the selection, the turns and the texture.
 */
import { repeat, type Stage } from '../land.ts';
import { circle, glow, line, mixColors, place, round, shape } from '../svg.ts';

/**
 * Drawn head up around the origin, with the legs first so the body covers their inner ends. The
 * plate in the table below reuses it seven times at scale 0.62: six on a ring of radius 42, where
 * dividing by 57.3 turns degrees into radians, and one in the centre. The angle -150 gives about x
 * -36, y -21.
 */
const crayfish = `${line('M-12-22L-26-48M12-22L26-48M-14 0L-30 6M14 0L30 6M-13 12L-28 22M13 12L28 22', '#B92D20', 5)}${shape('M-16-10Q-18-38 0-40T16-10L10 34Q0 44-10 34z', ['#F0553C', '#D23524'])}${shape('M-22-44Q-42-52-34-76-26-66-22-70-14-54-22-44zM22-44Q42-52 34-76 26-66 22-70 14-54 22-44zM-16 36L0 30 16 36 10 54H-10z', '#E2452F')}${line('M-11 4H11M-10 14H10M-9 24H9', '#A82418', 3)}`;

/**
 * The outline and details share one coordinate system around 0,0, so both can be scaled and turned
 * together. Details are finished markup, built once at load. Their scattered pieces use remainders
 * instead of the random source and so look the same in each picture: in the noodles, bit 3 lands
 * at x -44 + 111 % 90 = -23.
 */
interface Thing {
  /** Also used for the shadow. */
  outline: string;
  /**
   * Fills the outline alone; the details bring their own colours.
   */
  color: string;
  details: string;
}

/**
 * Two half circles starting from the leftmost point, closed so that another subpath can follow in
 * the same string. The rope joins disc(76) and disc(26) this way to get a ring. The radius has to
 * be positive, because the minus signs are written in front of it as text.
 */
const disc = (radius: number) =>
  `M-${radius} 0a${radius} ${radius} 0 1 1 ${radius * 2} 0 ${radius} ${radius} 0 1 1-${radius * 2} 0z`;

/** Seen from above, about 160 wide. */
const things = {
  backpack: {
    outline: 'M-58-70Q-58-112 0-112T58-70L66 84Q66 108 42 108H-42Q-66 108-66 84z',
    color: '#1E8A66',
    details: `${shape('M-58-66Q-58-112 0-112T58-66L60-34H-60z', '#2BA67D')}${shape('M-44 10H44V84Q44 94 34 94H-34Q-44 94-44 84z', '#176E52')}${line('M-44 34H44M-26-34V10M26-34V10', '#F2C14E', 6)}${line('M-14-112q14-22 28 0', '#0F4C39', 7)}<rect x="-34" y="-24" width="16" height="12" rx="3" fill="#0F4C39"/><rect x="18" y="-24" width="16" height="12" rx="3" fill="#0F4C39"/>`,
  },
  boots: {
    outline:
      'M-66-62Q-64-90-40-90T-12-60Q-8-30-14 10T-18 74Q-22 92-40 92T-62 74Q-64 40-68 6T-66-62zM66-62Q64-90 40-90T12-60Q8-30 14 10T18 74Q22 92 40 92T62 74Q64 40 68 6T66-62z',
    color: '#A8672F',
    details: `${shape('M-56 22Q-40 10-24 22L-26 72Q-40 86-54 72zM56 22Q40 10 24 22L26 72Q40 86 54 72z', '#3B2A22')}${line('M-54-34L-28-26M-54-18L-28-10M-54-2L-28 6M54-34L28-26M54-18L28-10M54-2L28 6', '#F4D9A0', 5)}${line('M-58-66Q-40-76-22-64M58-66Q40-76 22-64', '#7B4820', 5)}`,
  },
  map: {
    outline: 'M-88-66L-30-76 30-62 88-74V64L30 76-30 62-88 74z',
    color: '#E9F0D2',
    details: `${shape('M-30-76L30-62V76L-30 62z', '#D6E4B8')}${line('M-78-20Q-40-50-12-24T40-34 84-10M-80 12Q-44-18-14 8T44-4 84 22M-78 42Q-40 18-8 40T50 26 84 48', '#9DBB85', 3)}${line('M-66 44Q-30 10-4 18T34-20 66-42', '#E4503A', 6, 'stroke-dasharray="1 11"')}${circle(66, -44, 8, '#E4503A')}`,
  },
  bottle: {
    outline: 'M-25-60Q-25-70-15-72V-92H15V-72Q25-70 25-60V80Q25 92 13 92H-13Q-25 92-25 80z',
    color: '#3C8FC4',
    details: `<path d="M-16-96h32v24h-32z" fill="#26303A"/><path d="M-25-20h50v44h-50z" fill="#fff" opacity=".85"/><path d="M-14 14l9-16 6 8 7-14 9 22z" fill="#1E8A66"/><path d="M-18-58h8v138h-8z" fill="#fff" opacity=".3"/>`,
  },
  lamp: {
    outline:
      'M-60 0Q-60-50 0-50T60 0Q60 40 30 46H-30Q-60 40-60 0zM-46 0Q-46 28-24 32H24Q46 28 46 0T0-36-46 0z',
    color: '#F2A63B',
    details:
      '<rect x="-25" y="22" width="50" height="36" rx="10" fill="#26303A"/><circle cy="40" r="12" fill="#FFF6CE"/>',
  },
  orange: {
    outline: disc(36),
    color: '#F59A32',
    details: `${circle(-9, -10, 18, '#FFB75C')}<path d="M0-6q20-34 40-20-10 22-40 20z" fill="#4B9A4A"/>`,
  },
  rope: {
    outline: `${disc(76)}${disc(26)}`,
    color: '#E4583F',
    details: `${[34, 46, 58, 70].map((radius) => `<circle r="${radius}" fill="none" stroke="#F7B53E" stroke-width="4" stroke-dasharray="9 8"/>`).join('')}<path d="M-82-14h28v28h-28z" fill="#26303A"/>`,
  },
  chalk: {
    outline: disc(50),
    color: '#7C62DB',
    details: `${circle(0, 0, 38, '#4A3A94')}${circle(0, 2, 32, '#F3F0EA')}${circle(-8, -6, 13, '#FFFFFF')}${line('M-50 0Q-80 30-62 66', '#F2C14E', 7)}`,
  },
  carabiners: {
    outline:
      'M-50-46Q-50-64-30-64T-8-40L-16 34Q-18 54-36 54T-54 34zM-38-42L-42 34Q-36 44-28 34L-20-42Q-28-56-38-42zM12-40Q12-58 32-58T54-34L46 40Q44 60 26 60T8 40zM24-36L20 40Q26 50 34 40L42-36Q34-50 24-36z',
    color: '#38A6D8',
    details: line('M-14-30L-22 30M48-24L40 34', '#DDE4E4', 8),
  },
  shoes: {
    outline:
      'M-60 60Q-70-10-42-74-30-92-18-70-4-10-16 60-36 92-60 60zM60 60Q70-10 42-74 30-92 18-70 4-10 16 60 36 92 60 60z',
    color: '#F0BE3C',
    details: `${shape('M-52 50Q-54 14-38 14T-24 50Q-36 74-52 50zM52 50Q54 14 38 14T24 50Q36 74 52 50z', '#26303A')}${line('M-56-10L-18-14M-52-32L-20-36M56-10L18-14M52-32L20-36', '#26303A', 8)}`,
  },
  helmet: {
    outline: 'M-56 10Q-60-84 0-88T56 10Q52 84 0 86T-56 10z',
    color: '#E8553F',
    details: `${line('M0-62V-10M-26-48L-24 0M26-48L24 0M-34 22L-22 54M34 22L22 54M0 16V60', '#3A2026', 13)}${line('M-44-20Q-40-64-10-74', '#fff', 6, 'opacity=".45"')}`,
  },
  glasses: {
    outline: 'M-76-20Q0-38 76-20 78 22 44 26 14 28 6 0H-6Q-14 28-44 26-78 22-76-20z',
    color: '#26303A',
    details: `${shape('M-68-14Q-38-22-12-18-14 18-42 18-68 16-68-14zM68-14Q38-22 12-18 14 18 42 18 68 16 68-14z', ['#FF8A5C', '#7C62DB'])}`,
  },
  vest: {
    outline: 'M-62-84H-28Q-26-44 0-44T28-84H62Q54-40 72-8V92H-72V-8Q-54-40-62-84z',
    color: '#F0813A',
    details: `${line('M0-44V92', '#26303A', 5)}${line('M-72 20H72M-72 58H72', '#26303A', 8)}<rect x="-13" y="11" width="26" height="18" rx="4" fill="#F6D34A"/><rect x="-13" y="49" width="26" height="18" rx="4" fill="#F6D34A"/>`,
  },
  paddle: {
    outline: 'M-7-150H7V50Q36 62 30 118 22 164 0 166T-30 118Q-36 62-7 50zM-24-164H24V-146H-24z',
    color: '#F2DFB6',
    details: `${shape('M-7 50H7Q36 62 30 118 22 164 0 166T-30 118Q-36 62-7 50z', '#2F8FE0')}${line('M0 66V150', '#fff', 4, 'opacity=".6"')}`,
  },
  drybag: {
    outline: 'M-46-72H46L54 74Q54 90 36 90H-36Q-54 90-54 74z',
    color: '#F0C23E',
    details: `<path d="M-52-88h104v24h-104z" fill="#26303A"/><path d="M-30-20h60v50h-60z" fill="#fff" opacity=".7"/>${line('M-18 12q9-10 18 0t18 0M-18-2q9-10 18 0t18 0', '#2F8FE0', 5)}`,
  },
  binoculars: {
    outline:
      'M-60-50Q-56-76-34-76T-10-50V-20H10V-50Q12-76 34-76T60-50L70 50Q70 80 40 80T8 50V14H-8V50Q-8 80-40 80T-70 50z',
    color: '#35454B',
    details: `${circle(-39, 48, 22, '#1B2529')}${circle(39, 48, 22, '#1B2529')}${circle(-39, 48, 16, '#5FB3C4')}${circle(39, 48, 16, '#5FB3C4')}${circle(-44, 42, 5, '#fff')}${circle(34, 42, 5, '#fff')}${line('M-50-40H-20M20-40H50', '#F2A63B', 5)}`,
  },
  notebook: {
    outline: 'M-58-76H58V76H-58z',
    color: '#C7563E',
    details: `<path d="M-44-76h102V76H-44z" fill="#F7F0DF"/>${line('M-28-46H42M-28-24H42M-28-2H20', '#B8C6B0', 4)}${line('M-18 52Q0 18 14 34T44 26M-6 50l-6-14M6 34l8-12', '#1E8A66', 5)}${line('M30 62L74-30', '#F2A63B', 9)}`,
  },
  coffee: {
    outline: `${disc(48)}M40-12h34v24H40z`,
    color: '#F1F6F0',
    details: `${circle(0, 0, 38, '#7A4A2C')}${line('M-16 8Q0-26 16 8M-10 14Q0 0 10 14', '#E8C79A', 6)}<circle r="46" fill="none" stroke="#1E8A66" stroke-width="4"/>`,
  },
  noodles: {
    outline: disc(94),
    color: '#2F6F8F',
    details: `${circle(0, 0, 84, '#F4EDDF')}${circle(0, 0, 76, '#D98E3F')}${line('M-56-8Q-20-44 24-30T56 8M-60 10Q-24-24 18-14T54 26M-52 30Q-16-4 20 6T42 42M-36 48Q-8 20 24 30', '#F8DF9C', 9)}${circle(-26, -30, 23, '#FFFDF4')}${circle(-26, -30, 12, '#F59A32')}${line('M18-52Q44-44 52-18M30-56Q50-46 60-26', '#3E9A4C', 12)}${line('M4 42l16-10M20 54l12-14M-8 58l10-8', '#A84E34', 11)}${repeat(9, (bit) => circle(-44 + ((bit * 37) % 90), -8 + ((bit * 53) % 62), 3.4, '#57B45C'))}`,
  },
  chopsticks: {
    outline: 'M-9-120L-4-120 2 120H-12zM11-120L16-120 20 120H6z',
    color: '#8C4A2F',
    details: '<path d="M-11 80H1l1 12H-11zM7 80H19v12H7z" fill="#F2C14E"/>',
  },
  teapot: {
    outline: `${disc(62)}M56-14L100-30 104-18 58 16zM-56-22Q-104-30-104 0T-56 22V8Q-88 10-88 0T-56-8z`,
    color: '#9A5138',
    details: `${circle(0, 0, 42, '#B4664A')}${circle(0, 0, 12, '#7A3A27')}${line('M-30-26Q-12-44 14-38', '#fff', 5, 'opacity=".35"')}`,
  },
  tea: {
    outline: disc(40),
    color: '#F6F5EC',
    details: `${circle(0, 0, 32, '#C9D86A')}${circle(-4, -4, 24, '#D9E588')}${line('M-10 6l12-14M4 12l10-6', '#5E9A3C', 6)}`,
  },
  leaves: {
    outline: `${disc(66)}`,
    color: '#C79A5B',
    details: `${circle(0, 0, 56, '#A87B41')}${repeat(22, (leaf) => place(((leaf * 47) % 80) - 40, ((leaf * 31) % 76) - 38, 1, '<path d="M-16 0Q0-12 16 0 0 10-16 0z" fill="#4E9A3F"/><path d="M-12 0H12" stroke="#A9D36A" stroke-width="2"/>', { turn: leaf * 41 }))}`,
  },
  cake: {
    outline: disc(58),
    color: '#EAF1EC',
    details: `${circle(0, 0, 46, '#D5E4DB')}${[
      [-20, -16],
      [20, -14],
      [0, 20],
    ]
      .map(
        ([x = 0, y = 0]) =>
          `<rect x="${x - 17}" y="${y - 15}" width="34" height="30" rx="6" fill="#FFF3C4"/>${circle(x - 5, y - 3, 3.6, '#F0A42E')}${circle(x + 6, y + 4, 3.6, '#F0A42E')}`,
      )
      .join('')}`,
  },
  dumplings: {
    outline: disc(88),
    color: '#C9955A',
    details: `${circle(0, 0, 76, '#E6C08A')}${line('M-70-24H70M-76 0H76M-70 24H70M-56 48H56M-56-48H56', '#D2A469', 4)}${[
      [0, -42],
      [40, -12],
      [25, 36],
      [-25, 36],
      [-40, -12],
      [0, 2],
    ]
      .map(
        ([x = 0, y = 0]) =>
          `${circle(x, y, 21, '#FFF9EC')}${line(`M${x} ${y}l-11-8M${x} ${y}l1-14M${x} ${y}l13-5M${x} ${y}l8 11M${x} ${y}l-8 11`, '#DCCBAE', 2.5)}`,
      )
      .join('')}`,
  },
  runningShoes: {
    outline:
      'M-70 40Q-78-40-50-80-30-96-16-74 0-30-12 70-18 92-42 92T-70 40zM70 40Q78-40 50-80 30-96 16-74 0-30 12 70 18 92 42 92T70 40z',
    color: '#1FD98F',
    details: `${shape('M-58 30Q-40 16-24 30L-28 74Q-42 86-54 72zM58 30Q40 16 24 30L28 74Q42 86 54 72z', '#22303A')}${line('M-58-30L-24-38M-62-10L-20-18M-60 10L-20 4M58-30L24-38M62-10L20-18M60 10L20 4', '#FFFFFF', 6)}${line('M-52-66Q-36-82-24-66M52-66Q36-82 24-66', '#FF7A5C', 7)}`,
  },
  watch: {
    outline: 'M-20-92H20L24-34Q36-20 36 0T24 34L20 92H-20L-24 34Q-36 20-36 0T-24-34z',
    color: '#FF7A5C',
    details: `${circle(0, 0, 34, '#14191D')}${circle(0, 0, 26, '#24343F')}${line('M-16 6l8-12 7 8 9-16 8 20', '#1FFD91', 4)}`,
  },
  crayfish: {
    outline: disc(94),
    color: '#F4F1E8',
    details: `${circle(0, 0, 80, '#DDE6E2')}${[-150, -90, -30, 30, 90, 150, 0].map((turn, index) => place(index < 6 ? 42 * Math.cos(turn / 57.3) : 0, index < 6 ? 42 * Math.sin(turn / 57.3) : 0, 0.62, crayfish, { turn: turn + 70 })).join('')}${repeat(12, (bit) => circle(((bit * 53) % 120) - 60, ((bit * 37) % 110) - 55, 4, '#57B45C'))}`,
  },
  melon: {
    outline: 'M-84-30H84Q80 60 0 62T-84-30z',
    color: '#2F8F4E',
    details: `${shape('M-76-30H76Q70 50 0 52T-76-30z', '#F3F7D8')}${shape('M-68-30H68Q62 42 0 44T-68-30z', '#F2524A')}${line('M-40-10l2 7M-14-8l1 7M14-10l-1 7M40-8l-3 7M-24 14l2 6M2 16v7M26 14l-2 6', '#2A1B1E', 6)}`,
  },
} satisfies Record<string, Thing>;

/**
 * Because the table uses satisfies instead of a type annotation, its exact keys survive here, and
 * a misspelt name in one of the lists below fails type checking.
 */
type ThingName = keyof typeof things;

/** The first thing is the largest, the others lie around it. */
const places = [
  [300, 305, 1.5],
  [545, 165, 1.02],
  [560, 410, 1.08],
  [110, 130, 1],
  [705, 290, 0.95],
  [120, 490, 1],
] as const;

/**
 * The order within a pair matters: drawThings reads the first as light and the second as dark, and
 * the textures reuse them by those names.
 */
const surfaces = {
  wood: ['#D6A26A', '#B97F49'],
  stone: ['#A9B8B4', '#7E918D'],
  meadow: ['#7FBF6A', '#3F8F55'],
  cloth: ['#F0DFC0', '#DDBF92'],
  slate: ['#4E6670', '#2E434D'],
} as const;

/**
 * A new surface also needs a painter under the same key in the textures of drawThings, which are
 * looked up by this name.
 */
type SurfaceName = keyof typeof surfaces;

/** Things that people carry or eat, seen from above: always the first one, and some of the others. */
function drawThings(
  { random }: Stage,
  surfaceNames: readonly SurfaceName[],
  [first, ...others]: readonly [ThingName, ...ThingName[]],
): string {
  // Picked once, so that the colours and the texture belong to the same surface.
  const surface = random.pick(surfaceNames);
  const [light, dark] = surfaces[surface];
  // These are functions so that just the chosen one runs and takes random numbers. It is called in
  // the final return, after the things have been chosen and turned, so how many numbers a texture
  // uses has no effect on the arrangement.
  const textures = {
    // Five joints 122 apart make the planks, and 26 short strokes make the grain. A stroke may
    // start at x 700 and be 160 long, so some run off the right edge.
    wood: () =>
      line(
        'M0 98H800M0 220H800M0 342H800M0 464H800M0 586H800',
        mixColors(dark, '#3A2212', 0.4),
        4,
        'opacity=".5"',
      ) +
      line(
        repeat(
          26,
          () =>
            `M${round(random.between(0, 700))} ${round(random.between(0, 600))}h${round(random.between(40, 160))}`,
        ),
        dark,
        3,
        'opacity=".5"',
      ),
    // The blotches are very faint, and overlapping ones add up, which gives uneven patches instead
    // of clear circles.
    stone: () =>
      repeat(34, () =>
        circle(
          random.between(0, 800),
          random.between(0, 600),
          random.between(8, 46),
          random.chance(0.5) ? '#fff' : dark,
          'opacity=".12"',
        ),
      ),
    // Blades may be rooted down to y 610, below the 600 high picture, so the bottom edge is grown
    // over too. The minus sign before the height is plain text, so that the blade points up; the
    // random range there must stay positive.
    meadow: () =>
      line(
        repeat(
          210,
          () =>
            `M${round(random.between(0, 800))} ${round(random.between(0, 610))}l${round(random.between(-7, 7))}-${round(random.between(10, 24))}`,
        ),
        mixColors(light, '#F3F7A0', 0.3),
        4,
        'opacity=".5"',
      ) + repeat(16, () => circle(random.between(0, 800), random.between(0, 600), 5, '#fff')),
    // Stripes lie 100 apart, from x 0 to 800 and y 0 to 600, so half of each outermost stripe
    // falls outside the picture. This is the one texture that takes no random numbers.
    cloth: () =>
      line(
        `${repeat(9, (index) => `M${index * 100} 0V600`)}${repeat(7, (index) => `M0 ${index * 100}H800`)}`,
        '#D9583F',
        26,
        'opacity=".2"',
      ),
    // Scratches start as far left as -50 and are at least 50 long, so even the leftmost one
    // reaches the picture's edge.
    slate: () =>
      line(
        repeat(
          18,
          () =>
            `M${round(random.between(-50, 700))} ${round(random.between(0, 600))}l${round(random.between(50, 180))} ${round(random.between(-16, 16))}`,
        ),
        '#fff',
        2,
        'opacity=".13"',
      ),
  };
  // The first thing gets index 0, and the five asked for from the others follow it, which matches
  // the six places. The order of this list is also the painting order, so the later things lie on
  // top where they touch.
  const laid = [first, ...random.sample(others, 5)].map((name, index) => {
    const { outline, color, details } = things[name];
    // With six things at most the index stays within 0 to 5, and the fallback mainly settles the
    // type of the lookup. A seventh thing would land on top of the first. Sizes here multiply the
    // drawing: the noodle bowl has radius 94, so it is 282 wide in the first place and 188 in the
    // fourth, where its left edge is at x 16.
    const [x, y, size] = places[index] ?? places[0];
    // Drawn once per thing, because the shadow and the thing need the same angle to match.
    const turn = random.between(-13, 13);
    // The evenodd rule turns inner subpaths into holes, so the surface shows through the rope and
    // the carabiners, and through their shadows as well.
    const path = (fill: string, more: string) =>
      `<path fill-rule="evenodd" d="${outline}" fill="${fill}" ${more}/>`;
    // The shadow's offset is added to the position and not scaled, so large and small things seem
    // to lie equally high above the surface. As each shadow is painted right before its own thing,
    // it also falls on things laid earlier.
    return (
      place(x + 9, y + 14, size, path('#1A1410', 'opacity=".26"'), { turn }) +
      place(x, y, size, path(color, '') + details, { turn })
    );
  });
  // The glow comes before the things, so it lightens the surface without washing out their
  // colours.
  return [
    shape('M0 0H800V600H0z', [light, dark]),
    textures[surface](),
    glow(150, 40, 560, '#FFF4D6', 0.38),
    ...laid,
  ].join('');
}

/**
 * Takes the lists now and the stage later, so the table below can be built at load without any
 * random source, and each call with a stage makes a new choice. The tuple type demands at least
 * one name, which drawThings needs for its first place.
 */
const lay =
  (surfaceNames: readonly SurfaceName[], names: readonly [ThingName, ...ThingName[]]) =>
  (stage: Stage): string =>
    drawThings(stage, surfaceNames, names);

/**
 * The first name in a list is the subject: it is laid in each picture of that kind, at the largest
 * size. The names after it are candidates for the other five places, so noodles has seven to
 * choose from while climbingGear has just five. Repeating a name, as melon does, offers the same
 * drawing more than once. The order of the surfaces has no such meaning, as one is picked at
 * random.
 */
export const stillLifes = {
  hikingGear: lay(
    ['meadow', 'wood', 'stone'],
    ['backpack', 'map', 'boots', 'lamp', 'bottle', 'orange', 'glasses'],
  ),
  climbingGear: lay(
    ['stone', 'slate'],
    ['rope', 'shoes', 'carabiners', 'chalk', 'bottle', 'helmet'],
  ),
  ridingGear: lay(
    ['slate', 'stone'],
    ['helmet', 'glasses', 'bottle', 'orange', 'map', 'coffee', 'watch'],
  ),
  paddlingGear: lay(
    ['wood', 'stone'],
    ['vest', 'drybag', 'glasses', 'orange', 'paddle', 'bottle', 'watch'],
  ),
  runningGear: lay(
    ['slate', 'meadow'],
    ['runningShoes', 'lamp', 'bottle', 'watch', 'orange', 'glasses'],
  ),
  birdingGear: lay(
    ['wood', 'meadow'],
    ['binoculars', 'notebook', 'coffee', 'map', 'bottle', 'orange'],
  ),
  teaTable: lay(['cloth', 'wood'], ['teapot', 'tea', 'leaves', 'tea', 'tea', 'cake', 'orange']),
  noodles: lay(
    ['wood', 'cloth', 'slate'],
    ['noodles', 'tea', 'dumplings', 'cake', 'chopsticks', 'tea', 'melon', 'orange'],
  ),
  breakfast: lay(
    ['cloth', 'wood'],
    ['dumplings', 'coffee', 'cake', 'tea', 'chopsticks', 'orange', 'noodles'],
  ),
  coffeeBreak: lay(
    ['wood', 'meadow'],
    ['coffee', 'cake', 'notebook', 'orange', 'coffee', 'map', 'glasses'],
  ),
  crayfish: lay(['slate', 'wood'], ['crayfish', 'bottle', 'noodles', 'tea', 'chopsticks', 'melon']),
  melon: lay(
    ['meadow', 'slate'],
    ['melon', 'bottle', 'melon', 'orange', 'orange', 'melon', 'watch'],
  ),
};
