import type { Coordinates } from './geoPoint';

const earthDiameterKm = 12742;

/** Both positions must have the same datum. */
export function distanceKm(from: Coordinates, to: Coordinates): number {
  const [latitude1, latitude2] = [toRadians(from.latitude), toRadians(to.latitude)];
  const halfLatitude = (latitude2 - latitude1) / 2;
  const halfLongitude = toRadians(to.longitude - from.longitude) / 2;
  const a =
    Math.sin(halfLatitude) ** 2 +
    Math.cos(latitude1) * Math.cos(latitude2) * Math.sin(halfLongitude) ** 2;
  return earthDiameterKm * Math.atan2(Math.sqrt(a), Math.sqrt(1 - a));
}

export function distanceKmText(from: Coordinates, to: Coordinates): string {
  const kilometres = distanceKm(from, to);
  return Number.isFinite(kilometres) ? kilometres.toFixed(1) : '--';
}

/** The nearest place on the line. Undefined for a line without points. */
export function findNearestOnLine(
  point: Coordinates,
  line: readonly Coordinates[],
): Coordinates | undefined {
  // Treat the globe as flat over short distances. A degree of longitude is shorter than one of latitude.
  const narrowing = Math.cos(toRadians(point.latitude));
  const measure = (from: Coordinates, to: Coordinates) =>
    [to.latitude - from.latitude, (to.longitude - from.longitude) * narrowing] as const;

  let nearest: Coordinates | undefined;
  let shortest = Number.POSITIVE_INFINITY;
  line.forEach((end, index) => {
    const start = line[index - 1] ?? end;
    const [north, east] = measure(start, end);
    const [pointNorth, pointEast] = measure(start, point);
    // `|| 0` for two equal points, which a track has after a rest.
    const share = (pointNorth * north + pointEast * east) / (north ** 2 + east ** 2) || 0;
    const part = Math.min(1, Math.max(0, share));
    const place = {
      latitude: start.latitude + part * (end.latitude - start.latitude),
      longitude: start.longitude + part * (end.longitude - start.longitude),
    };
    const length = Math.hypot(...measure(place, point));
    if (length >= shortest) return;
    shortest = length;
    nearest = place;
  });
  return nearest;
}

const toRadians = (degrees: number) => (degrees / 180) * Math.PI;
