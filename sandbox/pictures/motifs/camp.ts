/*
 * Composes three camping pictures, a camp by a lake, the view out of a tent and a campfire, by
 * joining layers from back to front. The shared tent drawing has its foot at the origin, so a
 * scene can scale it and set it on its land line. Whether the stage counts as dark decides between
 * lit and unlit tents, and makes the campfire swap its light. Where a scene has a land line, one
 * function serves meadow, trees, tents and people, so they agree on where the ground is.
 */
import {
  drawHills,
  drawSky,
  drawTrees,
  type Ground,
  repeat,
  rollingGround,
  type Stage,
} from '../land.ts';
import { type Light, lights } from '../light.ts';
import { circle, glow, line, mixColors, place, round, shape } from '../svg.ts';
import { drawGroup, drawMeadow } from './hills.ts';
import { drawLake } from './water.ts';

/** Lit from inside in the dark. */
export function drawTent(color: string, isLit: boolean): string {
  // Used for the side turned away and, when the tent is unlit, for the entrance.
  const shade = mixColors(color, '#1A2A3A', 0.32);
  // The floor shadow comes first and the guy ropes last, since they run over the cloth. The tent
  // is 98 high and 212 wide, without its ropes.
  return [
    '<ellipse cy="2" rx="112" ry="9" fill="#0B1F24" opacity=".25"/>',
    shape(
      'M-106 0Q-50-24-14-98 44-84 106 0z',
      isLit
        ? [mixColors(color, '#FFE9A8', 0.35), color]
        : [mixColors(color, '#FFFFFF', 0.2), color],
    ),
    shape('M-14-98Q-4-40 22 0H106Q44-84-14-98z', shade, 'opacity=".55"'),
    shape(
      'M-54 0Q-24-30-14-84-6-34 10 0z',
      isLit ? ['#FFF3C4', '#FFC96B'] : [mixColors(shade, '#000000', 0.45), shade],
    ),
    line('M-14-98L-132 4M-14-98L130 6', mixColors(color, '#FFFFFF', 0.4), 1.6, 'opacity=".7"'),
  ].join('');
}

/**
 * The cast is sound only as long as the list has an entry of this name; the compiler can't check
 * that.
 */
const night = lights.find(({ name }) => name === 'night') as Light;

/**
 * Sunset counts as dark here, so tents already glow then.
 */
const isDark = ({ light: { name } }: Stage) =>
  name === 'night' || name === 'dusk' || name === 'sunset';

export function drawCamp(stage: Stage): string {
  const { random } = stage;
  const ground = rollingGround(random, 462, 24);
  const isLit = isDark(stage);
  const [first = '', second = '', third = ''] = random.sample(
    ['#F2994A', '#2FB98A', '#E8624C', '#F0C24B', '#4A9BD9'],
    3,
  );
  // Position, distance below the land line, scale and colour, ordered from the farthest tent to
  // the nearest, because later ones cover earlier ones.
  const spots = [
    [585, 14, 0.72, third],
    [215, 30, 0.92, second],
    [425, 84, 1.3, first],
  ] as const;
  // A tent's glow comes just before the tent and so shines from behind it. Its radius follows the
  // scale: 190 * 1.3 gives 247 for the nearest tent.
  return [
    drawLake(stage, 360),
    drawMeadow(stage, ground),
    drawTrees(stage, ground, { size: 230, count: 14, depth: 26 }),
    ...spots.map(
      ([x, drop, size, color]) =>
        (isLit ? glow(x, ground(x) + drop - 30, 190 * size, '#FFC96B', 0.5) : '') +
        place(x, ground(x) + drop, size, drawTent(color, isLit)),
    ),
    drawGroup(stage, 'sitter', [[588, ground(588) + 96, 150]], true),
  ].join('');
}

/** The view from inside an open tent. */
export function drawTentView(stage: Stage): string {
  const { random, light } = stage;
  const cloth = random.pick(['#E98A3A', '#D95F47', '#2C9C7C']);
  const dark = mixColors(cloth, '#1B1F2E', isDark(stage) ? 0.62 : 0.35);
  // Used as a second outline inside the rectangle of the cloth. The even-odd rule turns it into a
  // hole through which the lake and trees show.
  const opening = 'M400 34Q560 230 716 530H84Q240 230 400 34z';
  const sock = (x: number, turn: number, color: string) =>
    place(
      x,
      560,
      1.15,
      `${shape('M-30 60V-26Q-32-78 0-80T30-26V60z', color)}<path d="M-27-48Q0-84 27-48 0-36-27-48z" fill="#fff" opacity=".5"/><path d="M-30 6H30M-30 22H30" stroke="#fff" stroke-width="7" opacity=".6"/>`,
      { turn },
    );
  // The outdoors comes first, then the cloth with its hole, then the floor and the things on it.
  // The floor starts at 530, exactly where the opening ends. The trees get a constant land line,
  // as the shore is flat.
  return [
    drawLake(stage, 372),
    drawTrees(stage, () => 420, { size: 120, count: 10, depth: 30 }),
    shape('M0 470Q400 436 800 470V600H0z', [light.ground, light.trees]),
    shape(
      `M-10-10H810V610H-10z${opening}`,
      [mixColors(dark, cloth, 0.75), dark],
      'fill-rule="evenodd"',
    ),
    line('M400 34Q300 200 190 360T60 540', mixColors(cloth, '#FFFFFF', 0.35), 20, 'opacity=".55"'),
    line('M400 34Q560 230 716 530', mixColors(cloth, '#FFE2A8', 0.45), 5),
    line(
      'M400-10V34M400 34Q250 60-10 60M400 34Q560 60 810 60',
      mixColors(dark, '#000000', 0.25),
      5,
      'opacity=".5"',
    ),
    shape('M-10 530H810V610H-10z', [
      mixColors('#7C6CB0', dark, 0.45),
      mixColors('#4B4478', dark, 0.4),
    ]),
    sock(352, -9, '#E8B03C') + sock(442, 9, '#E8B03C'),
    place(
      590,
      560,
      1.1,
      '<path d="M-26-52H26V8Q26 14 20 14H-20Q-26 14-26 8z" fill="#DDF3EA"/><path d="M26-40q22 2 20 20T26-2" fill="none" stroke="#DDF3EA" stroke-width="8"/><ellipse cy="-52" rx="26" ry="7" fill="#5B3A28"/><path d="M-26-14H26" stroke="#14A87A" stroke-width="7"/>',
    ),
    line('M582 486q-12-18 0-34t0-34M602 486q-12-18 0-34t0-34', '#fff', 5, 'opacity=".5"'),
  ].join('');
}

/** A campfire. Always at night. */
export function drawCampfire(daytime: Stage): string {
  // Sunset, dusk and night keep their own light; other stages get the night's colours. The copy
  // shares the random source and the sun's position, and the caller's stage stays unchanged.
  const stage = isDark(daytime) ? daytime : { ...daytime, light: night };
  const { random, light } = stage;
  const ground: Ground = rollingGround(random, 440, 18);
  // An outer flame 150 high and an inner one 92 high, both standing on the origin.
  const flame =
    shape('M0-150Q52-96 46-44T0 0-46-44Q-44-70-26-88-20-66-10-70-22-116 0-150z', [
      '#FF7A3C',
      '#FFB03B',
    ]) +
    shape('M2-92Q30-58 26-28T0 0-26-28Q-22-54-8-60-4-46 2-50-6-70 2-92z', ['#FFD45E', '#FFF6C9']);
  // Spread over x 320 to 480 and y 180 to 410. The tip of the flame is near 361, so most of that
  // range lies above it.
  const sparks = repeat(24, () =>
    circle(
      400 + random.between(-80, 80),
      random.between(180, 410),
      random.between(1.2, 3),
      '#FFC45A',
      `opacity="${round(random.between(0.4, 1))}"`,
    ),
  );
  // The dark veil covers the scenery only. Tent, firelight, people and flames follow it and keep
  // their full colours. The sitter at y 566 comes after the fire at 534 and so sits in front of
  // it, with their back to the viewer's side of the flames.
  return [
    drawSky(stage),
    drawHills(stage, { y: 440 }),
    drawMeadow(stage, ground),
    drawTrees(stage, ground, { size: 310, count: 22, depth: 14 }),
    shape('M0 0H800V600H0z', mixColors(light.trees, '#0B1424', 0.5), 'opacity=".3"'),
    place(655, ground(655) + 30, 0.9, drawTent('#2FB98A', true)),
    glow(400, 470, 360, '#FF9A3C', 0.75),
    drawGroup(stage, 'sitter', [[268, 510, 178]]),
    drawGroup(stage, 'sitter', [[540, 510, 176]], true),
    sparks,
    place(
      400,
      534,
      1.15,
      `<ellipse rx="90" ry="13" fill="#1B1512" opacity=".5"/>${line('M-58 0L40-20M58 0L-40-20', '#5A3825', 17)}${flame}${line('M-64 4H64', '#7A4C30', 17)}`,
    ),
    drawGroup(stage, 'sitter', [[190, 566, 205]]),
  ].join('');
}
