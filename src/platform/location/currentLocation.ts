import { wgs84ToGcj02 } from './datum';
import { distanceKm } from './distance';
import type { Coordinates } from './geoPoint';

/** One GPS fix, in GCJ-02. A value that neither the phone nor earlier fixes tell is 0. */
export interface CurrentLocation extends Coordinates {
  /** Metres per second. */
  readonly speed: number;
  /** False when the speed is computed from positions. */
  readonly isSpeedMeasured?: boolean;
  /** Degrees from north, clockwise. */
  readonly bearing: number;
  /** Metres. */
  readonly altitude: number;
  /** Metres. */
  readonly accuracy: number;
  readonly time: Date;
}

/** The speed is computed over this time. */
export const speedSpanMs = 10_000;
/**
 * Metres per second. Below this, the speed is GPS jitter and counts as 0. A measured speed is more exact than one that
 * is computed from positions.
 */
const minSpeed = { measured: 0.3, computed: 0.5 };

/** Means "no position". */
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

/** The format of the log files. */
export function describeLocation(location: CurrentLocation): string {
  const { latitude, longitude, speed, bearing, altitude, accuracy } = location;
  const place = `latitude: ${latitude}, longitude: ${longitude}, fromCache: false`;
  const motion = `speed: ${speed}, bearing: ${bearing}, altitude: ${altitude}`;
  return `LocationResponse{${place}, ${motion}, accuracy: ${accuracy}}`;
}

/**
 * Converts a WGS-84 fix of the browser. Many phones report neither speed nor altitude: then they come from the
 * `earlier` fixes, newest last.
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
        ? ignoreBelow(minSpeed.computed, computeSpeed(earlier, { latitude, longitude }, timestamp))
        : ignoreBelow(minSpeed.measured, coords.speed),
    isSpeedMeasured: coords.speed !== null,
    // The heading is NaN while the phone stands still.
    bearing: coords.heading || 0,
    altitude: coords.altitude ?? earlier.at(-1)?.altitude ?? 0,
    accuracy: coords.accuracy,
    time: new Date(timestamp),
  };
}

const ignoreBelow = (limit: number, speed: number) => (speed < limit ? 0 : speed);

/** Over the whole time span, since the error of a fix is larger than the way between two neighbours. */
function computeSpeed(earlier: readonly CurrentLocation[], to: Coordinates, now: number): number {
  // After the clock was set back, the earlier fixes lie in the future.
  const from = earlier.find(
    ({ time }) => time.getTime() < now && now - time.getTime() <= speedSpanMs,
  );
  return from ? (distanceKm(from, to) * 1000) / ((now - from.time.getTime()) / 1000) : 0;
}
