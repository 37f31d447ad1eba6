import { distanceBetween, type Frame, type Position, wave } from './ground.ts';

/** Longitude, latitude, radius in degrees, and height in metres. */
const massifs = [
  [120.1, 30.225, 0.034, 420],
  [120.147, 30.2665, 0.006, 150],
  [120.153, 30.221, 0.01, 220],
  [119.78, 30.41, 0.05, 800],
  [119.4, 30.37, 0.09, 1700],
  [119.6, 30.47, 0.06, 1050],
  [119.45, 30.55, 0.07, 700],
  [119.86, 30.6, 0.05, 820],
  [119.87, 31.1, 0.045, 560],
  [119.7, 30.98, 0.05, 400],
  [120.07, 29.96, 0.06, 860],
  [119.62, 29.7, 0.08, 900],
  [119.7, 29.98, 0.045, 480],
  [119.5, 30.05, 0.08, 800],
  [119.05, 29.67, 0.08, 900],
  [119.3, 29.62, 0.08, 1000],
  [118.95, 29.47, 0.05, 700],
  [119.2, 29.43, 0.05, 650],
] as const;

/** Hills raise the land up to this multiple of their radius. */
const skirt = 2.2;
/** Below this the land is flat: no contours, no woods. */
const footHeight = 40;

/** Whether a hill can reach into the frame. */
export const hasHills = ({ west, south, east, north }: Frame) =>
  massifs.some(([longitude, latitude, reach]) => {
    const far = reach * skirt;
    if (latitude + far < south || latitude - far > north) return false;
    return longitude + 1.2 * far > west && longitude - 1.2 * far < east;
  });

/** In metres above the plain. */
export function heightAt(position: Position): number {
  const [x, y] = position;
  const near = massifs.filter(
    ([longitude, latitude, reach]) =>
      Math.abs(latitude - y) < reach * skirt &&
      distanceBetween(position, [longitude, latitude]) < reach * skirt,
  );
  if (near.length === 0) return 0;
  // Stretches the hill by noise, so that it isn't round.
  const stretch = 1 + 0.4 * wave(x * 16, y * 16);
  let raw = 0;
  for (const [longitude, latitude, reach, height] of near) {
    const far = distanceBetween(position, [longitude, latitude]) / (reach * stretch);
    raw += height * Math.exp(-1.6 * far * far);
  }
  if (raw < footHeight) return 0;
  const ridges = 0.72 + 0.3 * wave(x * 18, y * 18) + 0.16 * wave(y * 61, x * 57);
  return Math.max(0, raw * ridges - footHeight);
}
