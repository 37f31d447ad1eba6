import { distanceBetween, type Position, wave } from './ground.ts';
import { knownPlaces } from './settlements.ts';

/** Longitude, latitude, how far it reaches (in degrees) and its height in metres. */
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

/** Below this the land is flat: no contours, no woods. */
const footHeight = 40;
/** Around a known place the land is levelled, so that streets reach it. */
const terraceReach = 0.006;

/** Metres above the plain. */
export function heightAt(position: Position): number {
  const [x, y] = position;
  let raw = 0;
  for (const [longitude, latitude, reach, height] of massifs) {
    const far = distanceBetween(position, [longitude, latitude]) / reach;
    if (far < 2.2) raw += height * Math.exp(-1.6 * far * far);
  }
  if (raw < footHeight) return 0;
  const ridges = 0.72 + 0.3 * wave(x * 18, y * 18) + 0.16 * wave(y * 61, x * 57);
  return Math.max(0, raw * ridges - footHeight) * levelAround(position);
}

function levelAround(position: Position): number {
  let level = 1;
  for (const { longitude, latitude } of knownPlaces) {
    if (Math.abs(latitude - position[1]) > terraceReach) continue;
    const far = distanceBetween(position, [longitude, latitude]) / terraceReach;
    if (far < 1) level *= far * far;
  }
  return level;
}
