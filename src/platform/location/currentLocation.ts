import { wgs84ToGcj02 } from './datum';
import type { Coordinates } from './geoPoint';

/** One fix of the phone, in GCJ-02. What the phone doesn't know of it is 0. */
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

/** The browser gives WGS-84; here it becomes the datum of the app. */
export function parseCurrentLocation({ coords, timestamp }: GeolocationPosition): CurrentLocation {
  const { latitude, longitude } = wgs84ToGcj02(coords);
  return {
    latitude,
    longitude,
    speed: coords.speed ?? 0,
    // A phone that stands still reports NaN.
    bearing: coords.heading || 0,
    altitude: coords.altitude ?? 0,
    accuracy: coords.accuracy,
    time: new Date(timestamp),
  };
}
