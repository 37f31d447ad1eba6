import { distanceKm, findNearestOnLine } from '#/platform/location/distance';
import type { Coordinates } from '#/platform/location/geoPoint';

/** From a car park or a bus stop; a route through a town passes many homes that are hardly further away. */
const reachKm = 0.3;

/** Whether somebody is where a report on the route tells of. Elsewhere it would tell where they live. */
export function isAtRoute(person: Coordinates, track: readonly Coordinates[]): boolean {
  const nearest = findNearestOnLine(person, track);
  return nearest !== undefined && distanceKm(person, nearest) <= reachKm;
}
