import type { Random } from '../random.ts';
import { round } from './svg.ts';

/** Small people and their gear, drawn about 60 high with the feet at 0, 0, facing right. */

const jackets = ['#1FFD91', '#FF6B57', '#FFC83D', '#FFFFFF', '#38B6FF', '#FF8FB1'] as const;
const trousers = ['#222222', '#2F4A5C', '#3B3550'] as const;
const skin = '#F2BE98';
const hair = '#2B2320';

interface Clothes {
  jacket: string;
  trousers: string;
}

/** Different clothes for everybody in a group. */
export function dressGroup(random: Random, count: number): Clothes[] {
  return random
    .sample(jackets, count)
    .map((jacket) => ({ jacket, trousers: random.pick(trousers) }));
}

const limb = (path: string, color: string, width: number) =>
  `<path d="${path}" stroke="${color}" stroke-width="${width}" fill="none" stroke-linecap="round" stroke-linejoin="round"/>`;

const head = (x: number, y: number) =>
  `<circle cx="${x}" cy="${y}" r="5.6" fill="${skin}"/><path d="M${x - 5.8} ${y + 1}a5.8 5.8 0 0 1 10.6-4.4l-4 1.6-1.6 3z" fill="${hair}"/>`;

function hiker(random: Random, wear: Clothes): string {
  const pack = random.pick(['#1B7F5C', '#E8553F', '#2F5D8A', '#F2A93B']);
  return [
    limb('M12-33L17 0', '#6B5B4B', 1.4),
    limb('M0-25L-6-12L-10 0', wear.trousers, 5.4),
    limb('M0-25L6-13L6 0', wear.trousers, 5.4),
    limb('M-10 0h4M6 0h4', '#3A2D28', 3.6),
    `<rect x="-14" y="-45" width="11" height="19" rx="4.5" fill="${pack}"/><rect x="-13" y="-49" width="9" height="5" rx="2.5" fill="#F4EBD9"/>`,
    limb('M0-41L0-27', wear.jacket, 11),
    limb('M1-41L7-34L12-33', wear.jacket, 4.4),
    head(2, -53),
  ].join('');
}

function runner(_: Random, wear: Clothes): string {
  return [
    limb('M0-27L-8-20L-17-22', skin, 4.6),
    limb('M0-27L9-21L6-9L9-2', skin, 4.6),
    limb('M-17-22l-1-4M8-1h5', '#1FFD91', 3.6),
    limb('M0-28L4-25M0-28L-4-25', wear.trousers, 7),
    limb('M4-43L0-30', wear.jacket, 10),
    limb('M3-42L-6-37L-10-42', skin, 3.8),
    limb('M5-42L12-35L17-39', skin, 3.8),
    head(8, -53),
  ].join('');
}

function cyclist(random: Random, wear: Clothes): string {
  const frame = random.pick(['#FFFFFF', '#1FFD91', '#FF6B57', '#FFC83D']);
  const wheel = (x: number) =>
    `<circle cx="${x}" cy="-12" r="11" fill="none" stroke="#20262B" stroke-width="2.2"/><circle cx="${x}" cy="-12" r="1.6" fill="#20262B"/>`;
  return [
    wheel(-17),
    wheel(18),
    limb('M-17-12L-9-28L10-29L18-12M-9-28L0-11L10-29M0-11L-17-12M10-29l-1-5h5', frame, 2.4),
    limb('M-11-34L-1-26L1-10', wear.trousers, 5.4),
    limb('M-10-36L3-46', wear.jacket, 10),
    limb('M4-46L8-37L13-34', wear.jacket, 4),
    head(11, -53),
    `<path d="M4.500-54a7 7 0 0 1 13.500-1.500l-6 1z" fill="${frame}"/>`,
  ].join('');
}

function paddler(random: Random, wear: Clothes): string {
  const board = random.pick(['#FFFFFF', '#1FFD91', '#FFC83D', '#FF8FB1']);
  return [
    '<ellipse cx="2" cy="5" rx="44" ry="3.500" fill="#0B3B42" opacity=".25"/>',
    `<path d="M-36-1q4-4 16-4h34q18 0 26 5-8 5-26 5h-34q-12 0-16-6z" fill="${board}"/>`,
    limb('M-2-25L-6-13L-7-4', wear.trousers, 5.2),
    limb('M-2-25L6-14L5-4', wear.trousers, 5.2),
    limb('M15-52L21 8', '#E9D9BF', 1.8),
    limb('M21 4l1 8', board, 5),
    limb('M0-41L-2-27', wear.jacket, 10.5),
    limb('M1-41L10-42L16-46M1-38L9-31L18-27', wear.jacket, 3.8),
    head(3, -53),
  ].join('');
}

function climber(_: Random, wear: Clothes): string {
  return [
    limb('M0-26L-9-20L-7-9', wear.trousers, 5.2),
    limb('M0-26L9-16L10-4', wear.trousers, 5.2),
    limb('M0-41L0-28', wear.jacket, 10.5),
    limb('M-2-42L-10-50L-9-60M2-42L11-45L13-56', skin, 4),
    limb('M0-28L1 60', '#FFC83D', 1.3),
    head(1, -52),
    '<path d="M-5.500-52a6.500 6.500 0 0 1 13 0z" fill="#FF6B57"/>',
  ].join('');
}

const tent = (color: string, dark: string) =>
  `<ellipse cy="1" rx="46" ry="5" fill="#000" opacity=".16"/><path d="M-42 0Q-18-10-4-40Q14-18 40 0z" fill="${color}"/><path d="M-4-40Q6-14 6 0h34Q14-18-4-40z" fill="${dark}"/><path d="M-22 0Q-8-14-4-32Q-2-12-4 0z" fill="#FFE9A8"/>`;

function tents(random: Random): string {
  const [first, second] = random.sample(
    [
      ['#1FD98A', '#15996A'],
      ['#FF8B5E', '#D9633D'],
      ['#FFD05A', '#DDA636'],
      ['#F5F1E6', '#CFC8B8'],
    ] as const,
    2,
  ) as [readonly [string, string], readonly [string, string]];
  return `<g transform="translate(64-5)scale(.8)">${tent(...second)}</g>${tent(...first)}`;
}

const drawings = { hiker, runner, cyclist, paddler, climber, tents };

export type Figure = keyof typeof drawings;

export function drawFigure(
  figure: Figure,
  random: Random,
  place: { x: number; y: number; size: number; mirrored?: boolean },
  clothes = dressGroup(random, 1)[0] as Clothes,
): string {
  const across = place.mirrored ? -place.size : place.size;
  return `<g transform="translate(${round(place.x)} ${round(place.y)})scale(${across.toFixed(2)} ${place.size.toFixed(2)})">${drawings[figure](random, clothes)}</g>`;
}
