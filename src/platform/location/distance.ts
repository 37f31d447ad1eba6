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

const toRadians = (degrees: number) => (degrees / 180) * Math.PI;
