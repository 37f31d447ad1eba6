import type { Coordinates } from '#/platform/location/geoPoint';
import type { ScreenPoint } from '#/platform/map/mapEngine';

/** The first part of a track, by its share of the length. Ends with an interpolated point. */
export function cutWay(way: readonly ScreenPoint[][], share: number): ScreenPoint[][] {
  let left = share * way.reduce((sum, stretch) => sum + measureStretch(stretch), 0);
  const beginning: ScreenPoint[][] = [];
  for (const stretch of way) {
    const walked = stretch.slice(0, 1);
    beginning.push(walked);
    for (const [index, to] of stretch.entries()) {
      const from = stretch[index - 1];
      if (!from) continue;
      const length = measure(from, to);
      if (length > left) {
        const part = left / length;
        walked.push({ x: from.x + part * (to.x - from.x), y: from.y + part * (to.y - from.y) });
        return beginning;
      }
      left -= length;
      walked.push(to);
    }
  }
  return beginning;
}

const searchSteps = 100;

/** The share of the track before the point that is nearest to a place. */
export function findShareAt(way: readonly Coordinates[][], place: Coordinates): number {
  const plane = way.map((stretch) => stretch.map(toPlane));
  const to = toPlane(place);
  const distances = Array.from({ length: searchSteps + 1 }, (_, step) =>
    measure(
      cutWay(plane, step / searchSteps)
        .at(-1)
        ?.at(-1) ?? to,
      to,
    ),
  );
  return distances.indexOf(Math.min(...distances)) / searchSteps;
}

/** Degrees are exact enough to compute shares of a track. */
export const toPlane = ({ latitude, longitude }: Coordinates): ScreenPoint => ({
  x: longitude,
  y: latitude,
});

const measure = (from: ScreenPoint, to: ScreenPoint) => Math.hypot(to.x - from.x, to.y - from.y);

const measureStretch = (points: readonly ScreenPoint[]): number =>
  points.reduce((sum, point, index) => sum + measure(points[index - 1] ?? point, point), 0);
