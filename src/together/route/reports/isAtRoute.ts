import { distanceKm, findNearestOnLine } from '#/platform/location/distance';
import type { Coordinates } from '#/platform/location/geoPoint';

/** Enough for a car park or a bus stop. In a town many homes are hardly further away from a route. */
const reachKm = 0.3;

/** Whether somebody is where a report on the route tells of. Elsewhere it would tell where they live. */
export function isAtRoute(person: Coordinates, track: readonly Coordinates[]): boolean {
  const nearest = findNearestOnLine(person, track);
  return nearest !== undefined && distanceKm(person, nearest) <= reachKm;
}
