import { gcj02ToWgs84 } from '#/platform/location/datum';
import { distanceKm } from '#/platform/location/distance';
import type { TrackPoint } from '#/platform/location/trackPoint';

/**
 * The way for which the phone measures no speed. The errors of positions make a line through all of them too long, and
 * a smoothed line cuts corners. The true length lies between the two. Steps tell where, and without steps, a guess. All
 * in metres.
 */
export interface PlainWay {
  /** The length through all positions. */
  readonly full: number;
  readonly smoothed: number;
  /** The end of the smoothed line. It follows the positions at the distance of their errors, as if on a leash. */
  readonly end: TrackPoint;
  /** By steps, or else by the smoothed line and the usual winding of a way. */
  readonly expected: number;
  /** Never decreases. */
  readonly length: number;
}

/** Nine of ten errors are smaller than this multiple of the reported accuracy. */
const maxErrorShare = 1.5;
/** How much longer a way is than its smoothed line. */
const usualWinding = 1.15;

export const beginPlainWay = (end: TrackPoint): PlainWay => ({
  full: 0,
  smoothed: 0,
  end,
  expected: 0,
  length: 0,
});

export function extendPlainWay(
  way: PlainWay,
  from: TrackPoint,
  to: TrackPoint,
  steppedMeters: number,
): PlainWay {
  const distance = measureMeters(way.end, to);
  const sure = measureSureMeters(way.end, to);
  const full = way.full + measureMeters(from, to);
  const smoothed = way.smoothed + sure;
  const end = follow(way.end, to);
  const expected = way.expected + (steppedMeters || usualWinding * sure);
  const length = Math.min(full, Math.max(expected, smoothed + distance - sure));
  return { full, smoothed, end, expected, length: Math.max(way.length, length) };
}

/** Leaves out a part with a known length. The smoothed line follows without getting longer. */
export const skipInPlainWay = (way: PlainWay, to: TrackPoint): PlainWay => ({
  ...way,
  end: follow(way.end, to),
});

function follow(end: TrackPoint, to: TrackPoint): TrackPoint {
  const share = measureSureMeters(end, to) / measureMeters(end, to) || 0;
  return {
    ...to,
    latitude: end.latitude + share * (to.latitude - end.latitude),
    longitude: end.longitude + share * (to.longitude - end.longitude),
  };
}

/** The distance without the possible error of the position. */
const measureSureMeters = (from: TrackPoint, to: TrackPoint): number =>
  Math.max(0, measureMeters(from, to) - maxErrorShare * to.accuracy);

/** In seconds. Within a longer time, the speed may have changed. */
export const maxSpeedSpan = 15;

/** GPS measures speed far better than places. Undefined between distant positions and if the phone measures none. */
export function measureWayBySpeed(from: TrackPoint, to: TrackPoint): number | undefined {
  const seconds = (to.time.getTime() - from.time.getTime()) / 1000;
  const speeds = [from, to].flatMap(({ isSpeedMeasured, speed }) =>
    isSpeedMeasured && speed > 0 ? speed : [],
  );
  if (speeds.length === 0 || seconds <= 0 || seconds > maxSpeedSpan) return undefined;
  const meters = (seconds * speeds.reduce((sum, speed) => sum + speed)) / speeds.length;
  // Some phones report 0 now and then during a slow walk.
  return speeds.length === 2 ? meters : Math.min(meters, measureMeters(from, to));
}

/** Converts back from GCJ-02, whose distances are off by some thousandths. */
export const measureMeters = (from: TrackPoint, to: TrackPoint): number =>
  distanceKm(gcj02ToWgs84(from), gcj02ToWgs84(to)) * 1000;
