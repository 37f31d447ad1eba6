/*
 * Draws small emblems as SVG fragments: tags, club logos, a badge and brand names. Tags and logos
 * take their theme from the seed and share the table of signs, where a sign is white and the word
 * COLOR marks details in the colour of the background. The fragments have no SVG element of their
 * own, so the caller has to supply one with a fitting view box.
 */
import { seededRandom } from '../random.ts';
import type { Theme } from '../world/activities.ts';
import { themeOfSeed } from './scene.ts';
import { mixColors } from './svg.ts';

/** A sign for each activity, in a square of 100 units, readable at text size. */
const signs: Record<Theme, { color: string; sign: string }> = {
  hiking: {
    color: '#18B877',
    sign: '<path d="M30 16h27v24q0 8 9 11l14 5q9 4 9 14v4H30z"/><path d="M28 79h62v5q0 5-5 5H33q-5 0-5-5z"/><path d="M57 27h-9M57 37h-9" stroke="COLOR" stroke-width="4"/>',
  },
  peak: {
    color: '#2E7DD1',
    sign: '<path d="M5 84L38 24Q41 19 44 24L58 49 64 40Q67 36 70 40L96 84z"/><path d="M41 21L54 44 46 50 40 43 34 50 29 42z" fill="COLOR" opacity=".45"/>',
  },
  camping: {
    color: '#F08A3C',
    sign: '<path d="M46 20Q50 13 54 20L93 84H62L50 58 38 84H7z"/><path d="M50 70L57 84H43z"/>',
  },
  cycling: {
    color: '#E8553F',
    sign: '<g fill="none" stroke="#fff" stroke-width="6.500" stroke-linecap="round" stroke-linejoin="round"><circle cx="25" cy="65" r="17"/><circle cx="75" cy="65" r="17"/><path d="M25 65L38 38H66L75 65M38 38L50 65 66 38M50 65H25M32 32H43M66 38L63 26H73"/></g>',
  },
  running: {
    color: '#FF6B57',
    sign: '<circle cx="62" cy="18" r="9.500"/><g fill="none" stroke="#fff" stroke-width="10" stroke-linecap="round" stroke-linejoin="round"><path d="M53 34L45 56 62 68 57 88M45 56L36 70H18"/><path stroke-width="7.500" d="M53 35L35 37 27 50M56 37L66 49 81 46"/></g>',
  },
  paddle: {
    color: '#16A8C9',
    sign: '<path d="M66 10l6 3-23 49-6-3z"/><path d="M45 55l9 4-8 20q-3 6-9 3t-3-9z"/><path d="M8 76q10-9 21 0t21 0 21 0 21 0v9q-10 9-21 0t-21 0-21 0-21 0z" opacity=".85"/>',
  },
  badminton: {
    color: '#7A62E0',
    sign: '<path d="M36 60L18 18Q50 4 82 18L64 60z"/><path d="M42 60L33 14M50 60V10M58 60L67 14M25 35Q50 26 75 35" fill="none" stroke="COLOR" stroke-width="3.500"/><path d="M35 65h30v8a15 15 0 0 1-30 0z"/>',
  },
  climbing: {
    color: '#C4683A',
    sign: '<path d="M38 12h20q22 0 22 22v8L60 82q-4 8-13 8h-5Q20 90 20 68V30q0-18 18-18z" fill="none" stroke="#fff" stroke-width="10"/><path d="M73 36l11 5-16 34-11-5z"/>',
  },
  trail: {
    color: '#0E8F62',
    sign: '<path d="M50 6L68 32H60L78 56H67L86 80H55V94H45V80H14L33 56H22L40 32H32z"/>',
  },
  citywalk: {
    color: '#D8557B',
    sign: '<path d="M48 5h4l2 13q14 1 19-4-1 8-8 11v11q14 1 20-4-1 9-10 12v13q12 1 18-4-1 10-11 13v26H18V66Q8 63 7 53q6 5 18 4V44Q16 41 15 32q6 5 20 4V25q-7-3-8-11 5 5 19 4z"/><path d="M42 92V78a8 8 0 0 1 16 0v14z" fill="COLOR"/>',
  },
  stream: {
    color: '#1E9FB5',
    sign: '<path d="M50 8Q78 42 78 62a28 28 0 0 1-56 0Q22 42 50 8z"/><path d="M34 64a16 16 0 0 0 14 16" fill="none" stroke="COLOR" stroke-width="6" stroke-linecap="round"/>',
  },
  tea: {
    color: '#5BAE3A',
    sign: '<path d="M86 12Q92 62 62 78 40 88 24 74 12 56 26 36 44 14 86 12z"/><path d="M14 90Q34 56 68 32" fill="none" stroke="COLOR" stroke-width="5" stroke-linecap="round"/>',
  },
};

/**
 * Centres a sign in a square of 200 units, unlike the `place` in svg.ts, which takes a position. A
 * size of 130 gives a scale of 1.3 and a corner at 35, so the sign spans 35 to 165. Replacing
 * COLOR by the background makes details look cut out, so `color` must match what is painted below.
 */
const place = (theme: Theme, color: string, size: number) => {
  const scale = size / 100;
  const corner = 100 - size / 2;
  return `<g transform="translate(${corner} ${corner})scale(${scale})" fill="#fff">${signs[theme].sign.replaceAll('COLOR', color)}</g>`;
};

export function drawTag(seed: string): string {
  // The generator matters only for seeds that start with no theme.
  const theme = themeOfSeed(seed, seededRandom(seed));
  const { color } = signs[theme];
  return `<rect width="200" height="200" rx="64" fill="${color}"/>${place(theme, color, 130)}`;
}

/** The logo of a club: the sign of its activity above hills. */
export function drawClubLogo(seed: string): string {
  // The draws follow a fixed order: theme if the seed names none, dark or coloured, the hills,
  // then the pale circle. Reordering them would give existing clubs another logo.
  const random = seededRandom(`club ${seed}`);
  const theme = themeOfSeed(seed, random);
  // About three in ten logos are dark instead of having the colour of their activity. The dark
  // value is compared again below, to choose bright green for the hills.
  const color = random.chance(0.3) ? '#222222' : signs[theme].color;
  // T mirrors the last control point, so the second half continues the curve without a kink. A
  // control point at 50 120 is mirrored at 104 150 to 158 180: the line rises at the left and dips
  // at the right.
  const hills = `M0 ${random.integer(138, 156)}Q${random.integer(30, 70)} ${random.integer(112, 136)} 104 150T200 ${random.integer(136, 152)}V200H0z`;
  // Later entries cover earlier ones, so the darker hill has to follow the lighter one and the
  // ring comes last. The sign of 96 units would span 52 to 148; lifting it by 18 leaves more of
  // the hills visible.
  return [
    `<rect width="200" height="200" fill="${color}"/>`,
    `<circle cx="${random.integer(40, 160)}" cy="60" r="70" fill="#fff" opacity=".08"/>`,
    `<path d="${hills}" fill="${color === '#222222' ? '#1FFD91' : mixColors(color, '#FFFFFF', 0.4)}"/>`,
    `<path d="M0 178Q60 150 120 172T200 168V200H0z" fill="${mixColors(color, '#0B2B22', 0.35)}"/>`,
    `<g transform="translate(0 -18)">${place(theme, color, 96)}</g>`,
    '<circle cx="100" cy="100" r="93" fill="none" stroke="#fff" stroke-width="5" opacity=".9"/>',
  ].join('');
}

/**
 * The letters are strokes rather than text, so the badge looks the same whatever fonts are
 * installed. It measures 108 by 48 units, not 200 by 200.
 */
export const drawProfessionalBadge = (): string =>
  '<rect width="108" height="48" rx="14" fill="#222"/><g fill="none" stroke="#1FFD91" stroke-width="6" stroke-linejoin="round"><path d="M18 36V13h8a7 7 0 0 1 0 14h-8M47 36V13h8a7 7 0 0 1 0 14h-8m7 0l8 9"/><circle cx="83" cy="24.500" r="10.500"/></g>';

/** The logos of brands, as texts, by seed. */
const brandNames: Record<string, string> = { xingye: '星野露营' };

/**
 * Here the whole seed is the key, not just its start. An unknown seed leaves the text empty but
 * still shows the tent. The shift moves the sign from 60 to 4 across and to 14 down, which frees
 * the space from 100 on for the name.
 */
export const drawBrandName = (seed: string): string =>
  `<g transform="translate(-56 -46)">${place('camping', '#F08A3C', 80)}</g><text x="100" y="72" fill="#fff" font-family="'PingFang SC', 'Noto Sans SC', 'Noto Sans CJK SC', sans-serif" font-size="60" font-weight="900">${brandNames[seed] ?? ''}</text>`;
