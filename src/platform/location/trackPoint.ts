/*
 * Defines the point that is recorded for a workout, its conversion from a fix, and an empty point
 * with a check for it. The conversion renames the altitude and limits the speed; the other values
 * pass unchanged.
 */
import type { CurrentLocation } from './currentLocation';

/** A recorded position, in GCJ-02. */
export interface TrackPoint {
  readonly longitude: number;
  readonly latitude: number;
  readonly time: Date;
  readonly elevationMeter: number;
  /** Metres per second, never below 0. */
  readonly speed: number;
  /**
   * Copied from the fix; an empty point leaves it out.
   */
  readonly isSpeedMeasured?: boolean | undefined;
  /** Degrees from north, clockwise. */
  readonly bearing: number;
  /** Metres; -1 when unknown. */
  readonly accuracy: number;
}

/**
 * A negative speed becomes 0: -1.5 is recorded as 0.
 */
export const toTrackPoint = (fix: CurrentLocation): TrackPoint => ({
  longitude: fix.longitude,
  latitude: fix.latitude,
  time: fix.time,
  elevationMeter: fix.altitude,
  speed: Math.max(fix.speed, 0),
  isSpeedMeasured: fix.isSpeedMeasured,
  bearing: fix.bearing,
  accuracy: fix.accuracy,
});

export const createEmptyTrackPoint = (time: Date): TrackPoint => ({
  longitude: 0,
  latitude: 0,
  time,
  elevationMeter: 0,
  speed: 0,
  bearing: 0,
  accuracy: -1,
});

/** Ignores the time. */
export function isEmptyTrackPoint(point: TrackPoint): boolean {
  const { longitude, latitude, elevationMeter, speed, bearing, accuracy } = point;
  const isNowhere = [longitude, latitude, elevationMeter, speed, bearing].every((one) => one === 0);
  // Zeros alone aren't enough: with an accuracy of 0 or more, the point counts as a real one.
  // `createEmptyTrackPoint` must keep to the same values.
  return isNowhere && accuracy === -1;
}
