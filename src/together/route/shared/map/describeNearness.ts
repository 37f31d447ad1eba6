import { distanceKm } from '#/platform/location/distance';
import type { Coordinates } from '#/platform/location/geoPoint';

/** How far somebody on the map is away. */
export function describeNearness(from: Coordinates, to: Coordinates): string {
  const metres = distanceKm(from, to) * 1000;
  return metres > 1000 ? `${(metres / 1000).toFixed(1)}km` : `${Math.floor(metres)}m`;
}
