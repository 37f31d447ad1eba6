import { distanceKm, findNearestOnLine } from '#/platform/location/distance';
import type { Coordinates } from '#/platform/location/geoPoint';

/** All in metres. */
const noiseTolerance = 2;
const thinningTolerance = 0.5;
/** The maximum distance that smoothing may move a point. */
const smoothingReach = 3;

/** The smoothing factor: the weight of a new position. */
const trust = 0.43;

/** Prepares a recorded track for display: removes GPS errors and unnecessary points. */
export const prepareTrack = (points: readonly Coordinates[]): Coordinates[] =>
  thinTrack(smoothTrack(removeNoise(points)), thinningTolerance);

/** Removes single outliers. Never removes two points in a row, so a real bend stays. */
export function removeNoise(points: readonly Coordinates[]): Coordinates[] {
  const offsets = points.map((point, index) => {
    const [previous, next] = [points[index - 1], points[index + 1]];
    return previous && next ? measureOffset(point, previous, next) : 0;
  });
  return points.filter((_, index) => {
    const [before = 0, offset = 0, after = 0] = [-1, 0, 1].map((step) => offsets[index + step]);
    return offset < noiseTolerance || offset <= before || offset <= after;
  });
}

export function smoothTrack(points: readonly Coordinates[]): Coordinates[] {
  let last = points[0];
  return points.map((point) => {
    const from = last ?? point;
    const share = Math.max(trust, 1 - smoothingReach / (1000 * distanceKm(from, point)));
    last = {
      latitude: from.latitude + share * (point.latitude - from.latitude),
      longitude: from.longitude + share * (point.longitude - from.longitude),
    };
    return last;
  });
}

/** Removes points that are closer to the remaining line than the tolerance. */
export function thinTrack(points: readonly Coordinates[], tolerance: number): Coordinates[] {
  const kept = new Set([0, points.length - 1]);
  const open: [first: number, last: number][] = [[0, points.length - 1]];
  for (let part = open.pop(); part; part = open.pop()) {
    const [first, last] = part;
    const farthest = findFarthest(points, first, last);
    if (farthest.offset < tolerance) continue;
    kept.add(farthest.index);
    open.push([first, farthest.index], [farthest.index, last]);
  }
  return points.filter((_, index) => kept.has(index));
}

function findFarthest(points: readonly Coordinates[], first: number, last: number) {
  const [start, end] = [points[first], points[last]];
  let farthest = { index: first, offset: Number.NEGATIVE_INFINITY };
  for (let index = first + 1; index < last; index++) {
    const point = points[index];
    const offset = point && start && end ? measureOffset(point, start, end) : 0;
    if (offset > farthest.offset) farthest = { index, offset };
  }
  return farthest;
}

/** The distance of a point from a line, in metres. */
function measureOffset(point: Coordinates, start: Coordinates, end: Coordinates): number {
  const nearest = findNearestOnLine(point, [start, end]);
  return nearest ? 1000 * distanceKm(point, nearest) : 0;
}
