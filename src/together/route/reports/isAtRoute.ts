import { distanceKm, findNearestOnLine } from '#/platform/location/distance';
import type { Coordinates } from '#/platform/location/geoPoint';

/** Large enough for a car park or a bus stop. In a town, many homes are hardly further from a route. */
const reachKm = 0.3;

/**
 * Returns true if the person is at the route. Elsewhere, a report must not contain their position: it could be their
 * home.
 */
export function isAtRoute(person: Coordinates, track: readonly Coordinates[]): boolean {
  const nearest = findNearestOnLine(person, track);
  return nearest !== undefined && distanceKm(person, nearest) <= reachKm;
}
