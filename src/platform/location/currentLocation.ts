import { wgs84ToGcj02 } from './datum';
import { distanceKm } from './distance';
import type { Coordinates } from './geoPoint';

/** One fix of the phone, in GCJ-02. What neither the phone nor its earlier fixes tell is 0. */
export interface CurrentLocation extends Coordinates {
  /** Metres per second. */
  readonly speed: number;
  /** Degrees from north, clockwise. */
  readonly bearing: number;
  /** Metres. */
  readonly altitude: number;
  /** Metres. */
  readonly accuracy: number;
  readonly time: Date;
}

/** The speed of a person is the way of so long. */
export const speedSpanMs = 10_000;
/**
 * Metres per second. What is slower is the wandering of fixes around somebody who sits still; phones
 * that tell a speed have measured it better.
 */
const slowest = { told: 0.3, computed: 0.5 };

/** Stands for no position. */
export const emptyCurrentLocation: CurrentLocation = {
  latitude: 0,
  longitude: 0,
  speed: 0,
  bearing: 0,
  altitude: 0,
  accuracy: 0,
  time: new Date(0),
};

export function isEmptyCurrentLocation({ latitude, longitude }: Coordinates): boolean {
  return latitude === 0 && longitude === 0;
}

/** As the logs write it. */
export function describeLocation(location: CurrentLocation): string {
  const { latitude, longitude, speed, bearing, altitude, accuracy } = location;
  const place = `latitude: ${latitude}, longitude: ${longitude}, fromCache: false`;
  const motion = `speed: ${speed}, bearing: ${bearing}, altitude: ${altitude}`;
  return `LocationResponse{${place}, ${motion}, accuracy: ${accuracy}}`;
}

/**
 * The browser gives WGS-84; here it becomes the datum of the app. Many phones tell neither speed nor
 * altitude: the `earlier` fixes, the newest last, stand in for them.
 */
export function parseCurrentLocation(
  { coords, timestamp }: GeolocationPosition,
  earlier: readonly CurrentLocation[] = [],
): CurrentLocation {
  const { latitude, longitude } = wgs84ToGcj02(coords);
  return {
    latitude,
    longitude,
    speed:
      coords.speed === null
        ? ignoreBelow(slowest.computed, computeSpeed(earlier, { latitude, longitude }, timestamp))
        : ignoreBelow(slowest.told, coords.speed),
    // A phone that stands still reports NaN.
    bearing: coords.heading || 0,
    altitude: coords.altitude ?? earlier.at(-1)?.altitude ?? 0,
    accuracy: coords.accuracy,
    time: new Date(timestamp),
  };
}

const ignoreBelow = (limit: number, speed: number) => (speed < limit ? 0 : speed);

/** Two fixes right after each other differ more by their errors than by the way between them. */
function computeSpeed(earlier: readonly CurrentLocation[], to: Coordinates, now: number): number {
  const from = earlier.find(({ time }) => now - time.getTime() <= speedSpanMs);
  const seconds = from ? (now - from.time.getTime()) / 1000 : 0;
  return from && seconds > 0 ? (distanceKm(from, to) * 1000) / seconds : 0;
}
