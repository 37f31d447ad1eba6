import { distanceKm } from '#/platform/location/distance';
import type { TrackPoint } from '#/platform/location/trackPoint';
import type { RecordingEvent } from '../store/localActivity';

/** A time without positions: the page was in the background. */
export interface RecordingGap {
  from: Date;
  until: Date;
  /** True when the workout went on, with a straight line over the gap. False when the app was killed. */
  isCounted: boolean;
}

/** Shorter gaps, for example while the user reads a message, are ignored. */
const minGapMs = 10_000;
/** An unlocked phone needs some seconds to find its position. */
export const maxSearchMs = 10_000;
/** In metres per second. */
const fastestRun = 4;

export function findGapSince(from: Date, isCounted: boolean): RecordingGap | undefined {
  const until = new Date();
  const isShort = until.getTime() - from.getTime() < minGapMs;
  return isShort ? undefined : { from, until, isCounted };
}

/** The gap since the app was killed. Undefined if the workout was paused. */
export function findGapAfter(events: readonly RecordingEvent[]): RecordingGap | undefined {
  const last = events.at(-1);
  const command = events.findLast(({ type }) => type !== 'changeLocation');
  return last && command?.type !== 'pause' ? findGapSince(last.time, false) : undefined;
}

/** False if the person must have travelled by car or bus, or if `from` is too inaccurate to tell. */
export function canHaveMoved(from: TrackPoint, to: TrackPoint, ms: number, maxSpeed: number) {
  const meters = distanceKm(from, to) * 1000 + from.accuracy;
  return meters < (Math.max(fastestRun, maxSpeed) * ms) / 1000;
}
