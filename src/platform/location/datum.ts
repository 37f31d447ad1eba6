import type { LatLng } from '#/proto/gen/types_pb';
import { isInsideChina } from './china';
import { type Coordinates, GeoPoint, toLatLngMessage } from './geoPoint';

/**
 * All positions in the app are in GCJ-02, the datum of maps of mainland China. It differs from WGS-84 by some hundred
 * metres there, and not at all elsewhere.
 */
type LngLat = [longitude: number, latitude: number];

const semiMajorAxis = 6378245;
const eccentricitySquared = 0.006693421622965943;

export function wgs84ToGcj02({ latitude, longitude }: Coordinates): GeoPoint {
  if (!isInsideChina(longitude, latitude)) return new GeoPoint(latitude, longitude);
  const [shiftedLongitude, shiftedLatitude] = wgs84ToGcj02Pair(longitude, latitude);
  return new GeoPoint(shiftedLatitude, shiftedLongitude);
}

export function gcj02ToWgs84({ latitude, longitude }: Coordinates): GeoPoint {
  const [shiftedLongitude, shiftedLatitude] = gcj02ToWgs84Pair(longitude, latitude);
  return new GeoPoint(shiftedLatitude, shiftedLongitude);
}

/** For fields of the backend that are named `...Wgs84`. */
export function toWgs84Message(position: Coordinates): LatLng {
  return toLatLngMessage(gcj02ToWgs84(position));
}

/** Converts without the check for China. */
export function wgs84ToGcj02Pair(longitude: number, latitude: number): LngLat {
  const x = longitude - 105;
  const y = latitude - 35;
  const angle = (latitude / 180) * Math.PI;
  const magic = 1 - eccentricitySquared * Math.sin(angle) ** 2;
  const metresEast = semiMajorAxis / Math.sqrt(magic);
  const metresNorth = (semiMajorAxis * (1 - eccentricitySquared)) / (magic * Math.sqrt(magic));
  return [
    longitude + (gcjOffsetLongitude(x, y) * 180) / (metresEast * Math.cos(angle) * Math.PI),
    latitude + (gcjOffsetLatitude(x, y) * 180) / (metresNorth * Math.PI),
  ];
}

/** Subtracts the offset at the converted place, which is exact to about a metre. */
export function gcj02ToWgs84Pair(longitude: number, latitude: number): LngLat {
  if (!isInsideChina(longitude, latitude)) return [longitude, latitude];
  const [shiftedLongitude, shiftedLatitude] = wgs84ToGcj02Pair(longitude, latitude);
  return [2 * longitude - shiftedLongitude, 2 * latitude - shiftedLatitude];
}

const wave = (value: number) => Math.sin(value * Math.PI);

/** The common part of both offsets, in metres. */
const ripple = (x: number) => 20 * wave(6 * x) + 20 * wave(2 * x);

function gcjOffsetLatitude(x: number, y: number): number {
  const slope = -100 + 2 * x + 3 * y + 0.2 * y * y + 0.1 * x * y + 0.2 * Math.sqrt(Math.abs(x));
  const waves =
    ripple(x) + 20 * wave(y) + 40 * wave(y / 3) + 160 * wave(y / 12) + 320 * wave(y / 30);
  return slope + (waves * 2) / 3;
}

function gcjOffsetLongitude(x: number, y: number): number {
  const slope = 300 + x + 2 * y + 0.1 * x * x + 0.1 * x * y + 0.1 * Math.sqrt(Math.abs(x));
  const waves =
    ripple(x) + 20 * wave(x) + 40 * wave(x / 3) + 150 * wave(x / 12) + 300 * wave(x / 30);
  return slope + (waves * 2) / 3;
}
