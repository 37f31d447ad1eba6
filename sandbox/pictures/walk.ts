/*
 * Stores a line in the name of its picture and draws it again from that name, so nothing has to be
 * saved. `drawLineAddress` fits the points into a square and writes two letters per corner;
 * `drawLine` reads them back. Both depend on the same alphabet, whose order must not change.
 */
import type { Position } from '../map/ground.ts';
import type { Frame } from './index.ts';
import { circle, line, round, shape } from './svg.ts';

/** Two letters in the picture's name encode one corner of the line. */
const letters = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789-_';
const maxCorners = 30;

/**
 * Returns the path of a picture of the line. The line is encoded in its name. `walk` is a square, `track` is wide with
 * room for text on the left.
 */
export function drawLineAddress(
  points: readonly Position[],
  kind: 'walk' | 'track' = 'walk',
): string {
  const [longitudes, latitudes] = [points.map(([x]) => x), points.map(([, y]) => y)];
  const [west, east] = [Math.min(...longitudes), Math.max(...longitudes)];
  const [south, north] = [Math.min(...latitudes), Math.max(...latitudes)];
  // Degrees of longitude get shorter away from the equator, at 60 degrees to one half. Without
  // this, lines would look too wide.
  const shrink = Math.cos((south * Math.PI) / 180);
  // The longer side fills the square and the other is centred. The minimum prevents a division by
  // zero when all points coincide; they then land in the middle.
  const side = Math.max((east - west) * shrink, north - south, 1e-6);
  const toLetter = (share: number) => letters[Math.round(share * (letters.length - 1))] ?? '';
  const corners = Math.min(maxCorners, points.length);
  // Picks corners at even steps and keeps both ends: of 59 points, each second one is used. The
  // `Math.max` avoids 0 / 0 for a single point.
  const name = Array.from({ length: corners }, (_, index) => {
    const [x, y] = points[
      Math.round((index * (points.length - 1)) / Math.max(1, corners - 1))
    ] as Position;
    const across = 0.5 + ((x - (west + east) / 2) * shrink) / side;
    // Latitude grows to the north but y grows downwards, hence the minus.
    return toLetter(across) + toLetter(0.5 - (y - (south + north) / 2) / side);
  });
  return `/pictures/${kind}/${name.join('')}.svg`;
}

export function drawLine(name: string, { width, height }: Frame): string {
  const margin = height * 0.16;
  // A wide frame holds the square around 74% of its width: at 800 by 400, it starts at 392.
  const left = width > height ? width * 0.74 - height / 2 : 0;
  const toPlace = (letter = 'A') =>
    margin + (letters.indexOf(letter) / (letters.length - 1)) * (height - 2 * margin);
  // A single letter left at the end is ignored, and an empty name gives no corners, so both
  // markers fall back to 0 0.
  const corners = (name.match(/../g) ?? []).map(
    ([x, y]) => [round(left + toPlace(x)), round(toPlace(y))] as const,
  );
  const [start = [0, 0], ...others] = corners;
  const end = corners.at(-1) ?? start;
  const way = `M${start.join(' ')}${others.map((corner) => `L${corner.join(' ')}`).join('')}`;
  return [
    shape(`M0 0H${width}V${height}H0z`, '#E9F5EC'),
    line(
      `M0 ${height * 0.3}Q${width / 2} ${height * 0.1} ${width} ${height * 0.36}`,
      '#D8ECDD',
      26,
    ),
    line(
      `M0 ${height * 0.86}Q${width / 2} ${height * 0.6} ${width} ${height * 0.8}`,
      '#D8ECDD',
      26,
    ),
    line(way, '#FFF', 13),
    line(way, '#0AC896', 7),
    circle(start[0], start[1], 9, '#222', 'stroke="#fff" stroke-width="4"'),
    circle(end[0], end[1], 9, '#FF6B57', 'stroke="#fff" stroke-width="4"'),
  ].join('');
}
