/*
 * Generates the landscape parts that the motifs are composed of, as strings of SVG markup on an
 * 800 by 600 canvas where a smaller y is higher. A land line is a function from x to y: one helper
 * closes it to a filled shape, and the tree functions ask it where to stand. Random values come
 * from the stage's single source, so adding, dropping or reordering a draw shifts the values that
 * later parts receive. Parts paint over whatever was joined before them, which makes the order of
 * the calls the depth of the picture.
 */
import type { Random } from '../random.ts';
import type { Light } from './light.ts';
import { circle, glow, line, mixColors, place, round, shape } from './svg.ts';

/** Motifs are 800 wide and 600 high. The important part is in the middle, since lists crop pictures. */
export interface Stage {
  /**
   * Shared by the parts of one picture and advanced by their draws.
   */
  random: Random;
  light: Light;
  /**
   * Sky, hills and water read the same position, which keeps the disc, the haze and the glitter in
   * one column.
   */
  sun: { x: number; y: number };
}

/** The height of the land at each x. */
export type Ground = (x: number) => number;

/**
 * Calls draw with 0 up to count - 1, in order, and joins the results without a separator. A count
 * of 0 gives an empty string.
 */
export const repeat = (count: number, draw: (index: number) => string) =>
  Array.from({ length: count }, (_, index) => draw(index)).join('');

/**
 * The two waves add up to at most 0.5 either way, so the line stays between y - rise and y. With y
 * 462 and rise 24 it runs from 438 to 462.
 */
export function rollingGround(random: Random, y: number, rise: number): Ground {
  // Drawn once, outside the returned function, so that asking twice for one x gives the same
  // height. Trees and people would otherwise miss the outline they stand on.
  const [first, second] = [random.between(0, 6), random.between(0, 6)];
  return (x) =>
    y - rise * (0.5 + 0.36 * Math.sin(x / 150 + first) + 0.14 * Math.sin(x / 61 + second));
}

/**
 * Gives the tops one slice of the width apiece, so they can't all gather in one place. With four
 * tops the slices are 200 wide, and the second top lies between 220 and 380.
 */
export function mountainGround(random: Random, y: number, rise: number): Ground {
  const count = random.integer(3, 5);
  const tops = Array.from({ length: count }, (_, index) => ({
    x: (800 * (index + random.between(0.1, 0.9))) / count,
    rise: rise * random.between(0.5, 1),
    width: random.between(90, 170),
  }));
  const roll = rollingGround(random, 0, rise * 0.22);
  return (x) => {
    // A top's height falls to about 37 percent at a distance of one width from it.
    const heights = tops.map(
      (top) => top.rise * Math.exp(-((Math.abs(x - top.x) / top.width) ** 1.5)),
    );
    // The cube root of the summed cubes acts as a soft maximum: two overlapping heights of 100
    // give about 126, where a plain sum would pile them up to 200. The roll is never positive, so
    // it only raises the line.
    return y + roll(x) - heights.reduce((sum, height) => sum + height ** 3, 0) ** (1 / 3);
  };
}

/** Closes the line to a shape that fills everything below it, beyond both edges of the picture. */
export function outline(ground: Ground, bottom = 620): string {
  // Samples x from -20 to 820 in steps of 10.
  const points = Array.from({ length: 85 }, (_, index) => {
    const x = index * 10 - 20;
    return `${x} ${round(ground(x))}`;
  });
  return `M${points.join('L')}V${round(bottom)}H-20z`;
}

export function drawSky({ random, light, sun }: Stage): string {
  // Only the night has stars, a smaller disc and no clouds. Dusk is drawn like the day.
  const isNight = light.name === 'night';
  const stars = () =>
    circle(
      random.between(0, 800),
      random.between(0, 300),
      random.between(0.6, 1.9),
      '#fff',
      `opacity="${round(random.between(0.3, 1))}"`,
    );
  // The flat horizon colour starts at 419, one unit above the end of the sky, so that no seam
  // shows. Clouds come last and may cross the sun; their starting points are spread over x 0 to
  // 260, 270 to 530 and 540 to 800.
  return [
    shape('M0 0H800V420H0z', light.sky),
    '<path d="M0 419H800V600H0z" fill="',
    light.sky[2],
    '"/>',
    isNight ? repeat(60, stars) : '',
    glow(sun.x, sun.y, isNight ? 150 : 260, light.sun, 0.8),
    circle(sun.x, sun.y, isNight ? 22 : 34, light.sun),
    isNight
      ? ''
      : repeat(3, (index) =>
          drawCloud(random, 270 * index + random.between(0, 260), random.between(50, 190)),
        ),
  ].join('');
}

/** Bands of vapour, as they lie above hills. */
function drawCloud(random: Random, x: number, y: number): string {
  const size = random.between(0.6, 1.2);
  // Strokes 17 wide lie 15 and 13 apart, so the three bands merge where they overlap.
  const bands = line('M-60 0H70M-20-15H40M-95 13H20', '#fff', 17);
  return `<g opacity="${round(random.between(0.3, 0.6))}">${place(x, y, size, bands)}</g>`;
}

/** Several ranges of hills with mist between them. Distant ones are paler. */
export function drawHills(
  { random, light, sun }: Stage,
  { y = 400, rise = 190, count = 4, isWooded = true } = {},
): string {
  // Index 0 is the farthest range, and later ones cover it.
  const hills = repeat(count, (index) => {
    // Runs from 0 to 1. The lower limit of 1 avoids dividing by zero when there is a single range,
    // which then counts as far.
    const nearness = index / Math.max(count - 1, 1);
    const color = mixColors(light.farHills, light.nearHills, nearness ** 1.3);
    // Nearer ranges sit lower and are flatter. With the defaults the farthest has y 350 and rise
    // 190, the nearest y 400 and rise 85.5.
    const ground = mountainGround(random, y - 50 * (1 - nearness), rise * (1 - nearness * 0.55));
    const mist = mixColors(color, light.sky[2], 0.7 - nearness * 0.35);
    // With four ranges this wooded part is the nearest two, at 0.67 and 1.
    const trees = isWooded && nearness > 0.6 ? drawTreeLine(random, ground, color) : '';
    // The hill follows its trees so that it hides their feet. The fill ends at y + 2, so the
    // caller has to cover what lies below.
    return trees + shape(outline(ground, y + 2), [color, mist]);
  });
  // Laid over the finished hills, so that the light also veils their slopes.
  return hills + glow(sun.x, sun.y, 330, light.sun, 0.32);
}

/** A distant wood, of which only the tips are visible. */
export function drawTreeLine(random: Random, ground: Ground, color: string, size = 11): string {
  let tips = '';
  // The size sets the step as well, so it has to be above 0 or the loop would never end.
  for (let x = -10; x < 810; x += random.between(0.35, 0.9) * size) {
    const height = size * random.between(0.7, 1.6);
    // A triangle with its base 6 below the land line. The minus sign is written into the path,
    // here and in similar paths, so the number after it must not be negative.
    tips += `M${round(x - size * 0.4)} ${round(ground(x) + 6)}l${round(size * 0.4)}-${round(height + 6)} ${round(size * 0.4)} ${round(height + 6)}z`;
  }
  return shape(tips, color);
}

/** Water below the shore, with a reflection of the land and of the sun. */
export function drawWater({ random, light, sun }: Stage, shore: number, land = ''): string {
  const deep = mixColors(light.sky[0], light.nearHills, 0.5);
  // From shore to viewer the dashes grow longer, lie farther apart and stray farther from the
  // sun's column: up to 14 at the first, up to 74 at the last.
  const glitter = repeat(26, (index) => {
    const length = random.between(6, 22) + index * 1.6;
    // Half the length is taken off so that the dash is centred on the drawn position.
    const x = sun.x + random.between(-1, 1) * (14 + index * 2.4) - length / 2;
    return `M${round(x)} ${round(shore + 6 + index ** 1.22 * 4.2)}h${round(length)}`;
  });
  const ripples = repeat(24, () => {
    const nearness = random.between(0.05, 1);
    return `M${round(random.between(-20, 780))} ${round(shore + (600 - shore) * nearness)}h${round(70 * nearness + 12)}`;
  });
  // The land is flipped and flattened to three quarters about the shore, since y becomes 1.75 *
  // shore - 0.75 * y. With a shore at 360, the shore stays at 360 and a point at 200 appears at
  // 480. The clip keeps it off the land, and its fixed id allows for one water surface per
  // picture.
  return [
    `<clipPath id="water"><path d="M0 ${shore}H800V600H0z"/></clipPath>`,
    shape(`M0 ${shore}H800V600H0z`, [light.sky[2], mixColors(light.sky[1], deep, 0.3), deep]),
    `<g clip-path="url(#water)"><g opacity=".38" transform="translate(0 ${round(shore * 1.75)})scale(1-.75)">${land}</g></g>`,
    line(ripples, '#fff', 1.6, 'opacity=".28"'),
    line(glitter, light.sun, 3, 'opacity=".75"'),
  ].join('');
}

function drawFir(color: string): string {
  // The right half only, 100 high with the foot at 0. The mirrored copy is darker, which puts the
  // left side in shade.
  const half = 'M0-100Q5-80 17-66L9-67Q14-50 26-37L14-39Q20-20 34-8Q16-4 0-6z';
  const dark = mixColors(color, '#000000', 0.2);
  return `<path d="M-3-10H3V1H-3z" fill="#4A352B"/><path d="${half}" transform="scale(-1 1)" fill="${dark}" stroke="${dark}"/><path d="${half}" fill="${color}"/>`;
}

function drawLeafyTree(color: string): string {
  const light = mixColors(color, '#FFF3B0', 0.14);
  return `${line('M0 0V-46M0-26L-12-44M0-30L11-48', '#5B4234', 4.5)}<g fill="${color}"><circle cx="-16" cy="-52" r="19"/><circle cx="17" cy="-54" r="20"/><circle cy="-74" r="24"/></g><g fill="${light}"><circle cx="6" cy="-80" r="15"/><circle cx="22" cy="-60" r="11"/><circle cx="-14" cy="-58" r="9"/></g>`;
}

/** The trunk ends at the given position. */
export function drawTree(
  { random, light }: Pick<Stage, 'random' | 'light'>,
  x: number,
  y: number,
  size: number,
): string {
  const isAutumn = light.name === 'autumn';
  const isLeafy = isAutumn ? random.chance(0.8) : random.chance(0.25);
  // In autumn a colour is drawn even if the tree turns out to be a fir, which doesn't use it.
  const leaves = isAutumn
    ? random.pick(['#D9792B', '#E09A35', '#B9522B', '#A8842F'])
    : mixColors(light.trees, light.ground, 0.4);
  const shadow = `<ellipse rx="26" ry="4" fill="${mixColors(light.trees, '#000000', 0.4)}" opacity=".3"/>`;
  // Both kinds are drawn about 100 units high from the foot up, so the size is roughly the height
  // in the picture.
  return place(
    x,
    y,
    size / 100,
    shadow + (isLeafy ? drawLeafyTree(leaves) : drawFir(isAutumn ? '#5E6B35' : light.trees)),
  );
}

/** Trees on both sides of the picture. Near ones are taller. */
export function drawTrees(
  stage: Stage,
  ground: Ground,
  { size = 150, count = 16, depth = 60 } = {},
): string {
  const { random } = stage;
  // Places are drawn first, then sorted by y, so that nearer trees cover farther ones.
  return Array.from({ length: count }, () => {
    // Stays between -20 and 250, and the second factor pulls it towards the edge. Mirrored to the
    // other side, this leaves the middle from 250 to 550 free of trunks.
    const side = random.between(-20, 250) * random.between(0.5, 1);
    const x = random.chance(0.5) ? side : 800 - side;
    const nearness = random.between(0, 1);
    // With the default size of 150 the result lies between 66 and 165.
    return {
      x,
      y: ground(x) + 3 + nearness * depth,
      size: size * (0.55 + nearness * 0.45) * random.between(0.8, 1.1),
    };
  })
    .sort((one, other) => one.y - other.y)
    .map((tree) => drawTree(stage, tree.x, tree.y, tree.size))
    .join('');
}
