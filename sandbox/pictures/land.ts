import type { Random } from '../random.ts';
import type { Light } from './light.ts';
import { mixColors, type Point, round, smoothPath, verticalGradient } from './svg.ts';

export interface Frame {
  width: number;
  height: number;
}

/** Heights of a mountain range, by halving a line again and again and shifting the middle. */
export function rangeLine(
  random: Random,
  { width }: Frame,
  range: { y: number; rise: number; roughness: number; steps?: number },
): Point[] {
  let heights = [random.between(0, 1), random.between(0.1, 0.9), random.between(0, 1)];
  let shift = 0.5;
  for (let step = 0; step < (range.steps ?? 4); step++) {
    heights = heights.flatMap((height, index) => {
      const next = heights[index + 1];
      if (next === undefined) return [height];
      return [height, (height + next) / 2 + random.between(-shift, shift)];
    });
    shift *= range.roughness;
  }
  const lowest = Math.min(...heights);
  const highest = Math.max(...heights);
  return heights.map((height, index) => ({
    x: (index / (heights.length - 1)) * (width + 40) - 20,
    y: range.y - ((height - lowest) / (highest - lowest)) * range.rise,
  }));
}

export const heightAt = (line: readonly Point[], x: number): number => {
  const next = line.findIndex((point) => point.x >= x);
  const [from, to] = [line[next - 1], line[next]];
  if (!from || !to) return line[0]?.y ?? 0;
  return from.y + ((to.y - from.y) * (x - from.x)) / (to.x - from.x);
};

const close = (line: string, { width }: Frame, bottom: number) =>
  `${line}L${width + 20} ${round(bottom)}L-20 ${round(bottom)}Z`;

export function fillBelow(
  line: readonly Point[],
  frame: Frame,
  fill: string,
  { bottom = frame.height, isJagged = false } = {},
): string {
  const path = isJagged
    ? `M${line.map(({ x, y }) => `${round(x)} ${round(y)}`).join('L')}`
    : smoothPath(line);
  return `<path d="${close(path, frame, bottom)}" fill="${fill}"/>`;
}

export function drawSky(random: Random, light: Light, frame: Frame, horizon: number): string {
  const { width } = frame;
  const sun = { x: width * random.between(0.2, 0.8), y: horizon * random.between(0.3, 0.75) };
  const radius = Math.min(width, frame.height) * random.between(0.045, 0.08);
  const parts = [
    `<defs>${verticalGradient('sky', light.sky)}<radialGradient id="glow"><stop offset="0" stop-color="${light.sun}" stop-opacity=".75"/><stop offset="1" stop-color="${light.sun}" stop-opacity="0"/></radialGradient></defs>`,
    `<rect width="${width}" height="${round(horizon + 2)}" fill="url(#sky)"/>`,
  ];
  if (light.name === 'night') {
    for (let star = 0; star < 46; star++) {
      const place = `cx="${round(random.between(0, width))}" cy="${round(random.between(0, horizon * 0.8))}"`;
      parts.push(
        `<circle ${place} r="${round(random.between(0.7, 2))}" fill="#fff" opacity="${round(random.between(0.3, 0.95))}"/>`,
      );
    }
  }
  parts.push(
    `<circle cx="${round(sun.x)}" cy="${round(sun.y)}" r="${round(radius * 4.5)}" fill="url(#glow)"/>`,
    `<circle cx="${round(sun.x)}" cy="${round(sun.y)}" r="${round(radius)}" fill="${light.sun}"/>`,
  );
  if (light.name !== 'night' && light.name !== 'mist') {
    for (const third of [0, 1, 2]) parts.push(drawCloud(random, frame, horizon, third));
    parts.push(drawBirds(random, frame, horizon, light.trees));
  }
  return parts.join('');
}

function drawCloud(random: Random, frame: Frame, horizon: number, third: number): string {
  const { width, height } = frame;
  const size = Math.min(width, height * 1.3) * random.between(0.05, 0.11);
  const x = (width / 3) * (third + random.between(0.1, 0.9));
  const y = horizon * random.between(0.12, 0.55);
  // One flat base with three humps on it.
  return `<path transform="translate(${round(x)} ${round(y)})scale(${(size / 50).toFixed(2)})" opacity="${round(random.between(0.3, 0.7))}" fill="#fff" d="M-60 0a12 12 0 0 1 4-23 20 20 0 0 1 34-9 28 28 0 0 1 50 4 17 17 0 0 1 26 9 10 10 0 0 1 4 19z"/>`;
}

function drawBirds(random: Random, { width }: Frame, horizon: number, color: string): string {
  const x = random.between(width * 0.1, width * 0.8);
  const y = random.between(horizon * 0.2, horizon * 0.5);
  const birds = Array.from({ length: random.integer(2, 5) }, (_, bird) => {
    const place = `${round(x + bird * 24)} ${round(y + random.between(-16, 16))}`;
    return `M${place}q5-7 9 0q5-7 9 0`;
  });
  return `<path d="${birds.join('')}" fill="none" stroke="${color}" stroke-width="2" stroke-linecap="round" opacity=".5"/>`;
}

/** Ranges one behind the other, paler the farther they are. */
export function drawHills(
  random: Random,
  light: Light,
  frame: Frame,
  hills: { from: number; to: number; rise: number; count: number; isJagged?: boolean },
): string {
  return Array.from({ length: hills.count }, (_, index) => {
    const nearness = index / Math.max(hills.count - 1, 1);
    const y = hills.from + (hills.to - hills.from) * nearness;
    const color = mixColors(light.farHills, light.nearHills, nearness ** 1.2);
    const isJagged = hills.isJagged && nearness < 0.6;
    const line = rangeLine(random, frame, {
      y,
      rise: hills.rise * (1 - nearness * 0.45),
      roughness: isJagged ? 0.52 : 0.4,
      steps: isJagged ? 5 : 3,
    });
    const id = `hill${index}`;
    const misty = mixColors(color, light.sky[2], 0.55 - nearness * 0.35);
    return `<defs>${verticalGradient(id, [color, misty])}</defs>${fillBelow(line, frame, `url(#${id})`, { bottom: hills.to + 2, isJagged })}`;
  }).join('');
}

/** Water below `shore`, with the hills upside down in it. */
export function drawWater(
  random: Random,
  light: Light,
  frame: Frame,
  shore: number,
  mirrored: string,
): string {
  const { width, height } = frame;
  const depth = mixColors(light.sky[0], light.nearHills, 0.45);
  const parts = [
    `<defs>${verticalGradient('water', [light.sky[2], mixColors(light.sky[1], light.nearHills, 0.15), depth])}<clipPath id="lake"><path d="M0 ${round(shore)}H${width}V${height}H0z"/></clipPath></defs>`,
    `<rect y="${round(shore)}" width="${width}" height="${round(height - shore)}" fill="url(#water)"/>`,
    `<g clip-path="url(#lake)"><g transform="translate(0 ${round(shore * 1.7)})scale(1-.7)" opacity=".35">${mirrored}</g></g>`,
  ];
  for (let ripple = 0; ripple < 22; ripple++) {
    const nearness = random.between(0.03, 1);
    const length = width * random.between(0.03, 0.12) * (0.4 + nearness);
    const y = round(shore + (height - shore) * nearness);
    parts.push(
      `<path d="M${round(random.between(-20, width))} ${y}h${round(length)}" stroke="#fff" stroke-width="${round(1 + nearness * 2)}" stroke-linecap="round" opacity="${round(random.between(0.12, 0.4))}"/>`,
    );
  }
  return parts.join('');
}

function drawFir(x: number, y: number, size: number, color: string): string {
  return `<path transform="translate(${round(x)} ${round(y)})scale(${(size / 100).toFixed(2)})" fill="${color}" d="M0-100L17-66H9L25-38H14L32-8H4V4H-4V-8H-32L-14-38H-25L-9-66H-17z"/>`;
}

function drawLeafyTree(x: number, y: number, size: number, color: string): string {
  return `<g transform="translate(${round(x)} ${round(y)})scale(${(size / 100).toFixed(2)})"><path d="M-3-40h6V4h-6z" fill="#5B3A2E"/><path fill="${color}" d="M0-100C24-100 32-70 28-50S14-18 0-18-24-30-28-50-24-100 0-100z"/><path fill="#fff" opacity=".14" d="M0-100C24-100 32-70 28-50S14-18 0-18C22-40 16-80 0-100z"/></g>`;
}

/** Trees along a line, taller and denser towards the sides, so that the middle stays open. */
export function drawForest(
  random: Random,
  line: readonly Point[],
  { width }: Frame,
  light: Light,
  forest: { size: number; count: number },
): string {
  return Array.from({ length: forest.count }, () => {
    const side = random.between(0, 1) ** 1.8 * 0.42;
    const x = width * (random.chance(0.5) ? side : 1 - side);
    const size = forest.size * random.between(0.55, 1) * (1.15 - side);
    const y = heightAt(line, x) + size * 0.08;
    if (light.name !== 'autumn') return drawFir(x, y, size, light.trees);
    return drawLeafyTree(x, y, size, random.pick(['#D9792B', '#E7A13A', '#B9522B', '#8E6B2E']));
  }).join('');
}
