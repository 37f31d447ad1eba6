import type { Coordinates } from './geoPoint';

const earthDiameterKm = 12742;

/** Both positions in the same datum. */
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
  return distanceKm(from, to).toFixed(1);
}

/** The place on the line that is nearest to the point; none on a line without points. */
export function findNearestOnLine(
  point: Coordinates,
  line: readonly Coordinates[],
): Coordinates | undefined {
  let nearest: Coordinates | undefined;
  let nearestSquare = Number.POSITIVE_INFINITY;
  // Over such short ways the globe is flat, and its degrees of longitude are shorter than the others.
  const narrowing = Math.cos(toRadians(point.latitude));
  line.forEach((end, index) => {
    const start = line[index - 1] ?? end;
    const [wayNorth, wayEast] = [
      end.latitude - start.latitude,
      (end.longitude - start.longitude) * narrowing,
    ];
    const [north, east] = [
      point.latitude - start.latitude,
      (point.longitude - start.longitude) * narrowing,
    ];
    const waySquare = wayNorth ** 2 + wayEast ** 2;
    const part = waySquare && (north * wayNorth + east * wayEast) / waySquare;
    const share = Math.min(1, Math.max(0, part));
    const square = (north - share * wayNorth) ** 2 + (east - share * wayEast) ** 2;
    if (square >= nearestSquare) return;
    nearestSquare = square;
    nearest = {
      latitude: start.latitude + share * (end.latitude - start.latitude),
      longitude: start.longitude + share * (end.longitude - start.longitude),
    };
  });
  return nearest;
}

const toRadians = (degrees: number) => (degrees / 180) * Math.PI;
