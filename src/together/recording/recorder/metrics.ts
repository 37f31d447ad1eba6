import { gcj02ToWgs84 } from '#/platform/location/datum';
import { distanceKm } from '#/platform/location/distance';
import type { TrackPoint } from '#/platform/location/trackPoint';
import type { LocalActivityRecord } from '../store/localActivity';
import type { WorkoutBodyInfo } from './bodyInfo';

/**
 * Distance and energy come from positions and from steps. A position adds its segment to the totals at the previous
 * position; steps add to the current totals. The larger sum wins, so steps fill gaps in the GPS and nothing counts
 * twice.
 */
export interface WorkoutMetrics {
  readonly activity: LocalActivityRecord;
  /** The start of the next segment. Undefined at the start and after a pause. */
  readonly previousPoint?: TrackPoint | undefined;
  /** The totals at the previous point. */
  readonly counted: Totals;
  /** Milliseconds since the epoch. */
  readonly lastStepTime?: number | undefined;
}

type Totals = Pick<LocalActivityRecord, 'totalDistanceMeter' | 'activeCalories'>;

export type MetricsChange =
  | { type: 'time'; duration: number }
  | { type: 'position'; point: TrackPoint; body: WorkoutBodyInfo }
  | { type: 'steps'; count: number; now: number; body: WorkoutBodyInfo }
  | { type: 'pause' };

export const beginMetrics = (activity: LocalActivityRecord): WorkoutMetrics => ({
  activity,
  counted: activity,
});

/** Computes the figures after a new position, a step or a tick. */
export function updateMetrics(metrics: WorkoutMetrics, change: MetricsChange): WorkoutMetrics {
  switch (change.type) {
    case 'time':
      return { ...metrics, activity: { ...metrics.activity, duration: change.duration } };
    case 'position':
      return addPosition(metrics, change.point, change.body);
    case 'steps':
      return addSteps(metrics, change);
    case 'pause':
      return beginMetrics(metrics.activity);
  }
}

function addPosition(
  metrics: WorkoutMetrics,
  point: TrackPoint,
  { weightKilograms }: WorkoutBodyInfo,
): WorkoutMetrics {
  const { activity, previousPoint: from, counted } = metrics;
  if (!from) return { ...metrics, previousPoint: point, counted: activity };
  const meters = measureMeters(from, point);
  if (meters <= 0) return { ...metrics, previousPoint: point };

  const seconds = (point.time.getTime() - from.time.getTime()) / 1000;
  const climb = point.elevationMeter - from.elevationMeter;
  const coefficient = sportCoefficient(meters / seconds, climb, meters);
  const calories = weightKilograms * (seconds / 3600) * coefficient * 1000;
  const next = withDistance(activity, counted.totalDistanceMeter + meters, {
    maxSpeed: Math.max(activity.maxSpeed, point.speed),
    activeCalories: Math.max(activity.activeCalories, counted.activeCalories + calories),
    totalElevationMeter: activity.totalElevationMeter + Math.max(0, climb),
  });
  return { ...metrics, activity: next, previousPoint: point, counted: next };
}

/** Converts back from GCJ-02, whose distances are off by some thousandths. */
const measureMeters = (from: TrackPoint, to: TrackPoint) =>
  distanceKm(gcj02ToWgs84(from), gcj02ToWgs84(to)) * 1000;

/** Positions come every two seconds. After this time, steps take over. */
const positionGapMs = 3000;
const stepPerHeight = 0.415;
/** A longer time between two steps is a rest. */
const maxStepMs = 2000;

function addSteps(
  metrics: WorkoutMetrics,
  { count, now, body }: Extract<MetricsChange, { type: 'steps' }>,
): WorkoutMetrics {
  if (count <= 0) return metrics;
  const { previousPoint, lastStepTime = now } = metrics;
  const activity = {
    ...metrics.activity,
    totalStepCount: metrics.activity.totalStepCount + count,
  };
  const isPositionMissing = !previousPoint || now - previousPoint.time.getTime() > positionGapMs;
  if (!isPositionMissing) return { ...metrics, activity, lastStepTime: now };

  const meters = (body.heightCentimeters / 100) * stepPerHeight * count;
  const hours = Math.min(Math.max(0, now - lastStepTime), count * maxStepMs) / 3_600_000;
  const next = withDistance(activity, activity.totalDistanceMeter + meters, {
    activeCalories:
      activity.activeCalories + body.weightKilograms * hours * coefficients.walk * 1000,
  });
  return { ...metrics, activity: next, lastStepTime: now };
}

/** Never decreases the distance. Also updates the average speed. */
function withDistance(
  activity: LocalActivityRecord,
  meters: number,
  others: Partial<LocalActivityRecord>,
): LocalActivityRecord {
  const totalDistanceMeter = Math.max(activity.totalDistanceMeter, meters);
  const seconds = Math.floor(activity.duration / 1000);
  const avgSpeed = seconds > 0 ? totalDistanceMeter / seconds : 0;
  return { ...activity, ...others, totalDistanceMeter, avgSpeed };
}

/** Kilocalories per kilogram and hour. */
const coefficients = { walk: 3, run: 11.2, ride: 6, climbingRide: 12 };
const fastestWalkKmh = 9;
const fastestRunKmh = 15;
const steepRideDegrees = 4;

/** Metres per second. Slower moves are GPS jitter at rest. */
const minSpeed = 0.3;

/** The energy coefficient of a segment, by its speed and, for a ride, by its slope. */
export function sportCoefficient(speed: number, climb: number, meters: number): number {
  const kmh = speed * 3.6;
  if (speed < minSpeed) return 0;
  if (kmh < fastestWalkKmh) return coefficients.walk;
  if (kmh < fastestRunKmh) return coefficients.run;
  const slope = Math.atan(climb / meters) * (180 / Math.PI);
  return slope < steepRideDegrees ? coefficients.ride : coefficients.climbingRide;
}

const minSeconds = 10;
const minMeters = 50;

/** Shorter workouts were started by mistake and aren't kept. */
export function isActivityLongEnough(activity: LocalActivityRecord): boolean {
  const { duration, totalDistanceMeter, avgSpeed, maxSpeed } = activity;
  const hasMoved = avgSpeed > 0 || maxSpeed > 0;
  return duration >= minSeconds * 1000 && totalDistanceMeter >= minMeters && hasMoved;
}
