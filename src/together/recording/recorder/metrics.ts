import type { TrackPoint } from '#/platform/location/trackPoint';
import type { LocalActivityRecord } from '../store/localActivity';
import type { WorkoutBodyInfo } from './bodyInfo';
import {
  beginPlainWay,
  extendPlainWay,
  maxSpeedSpan,
  measureMeters,
  measureWayBySpeed,
  type PlainWay,
  skipInPlainWay,
} from './measureWay';

/**
 * Distance and energy come from positions and from steps. A position adds its segment to the totals at the previous
 * position; steps add to the current totals. The larger sum wins, so steps fill gaps in the GPS and nothing counts
 * twice.
 */
export interface WorkoutMetrics {
  readonly activity: LocalActivityRecord;
  /** The start of the next segment. Undefined at the start and after a pause. */
  readonly previousPoint?: TrackPoint | undefined;
  /** By the phone's clock: positions have the time of the satellites, which can be seconds off. */
  readonly positionSeenAt?: number | undefined;
  /** The totals at the previous point. */
  readonly counted: Totals;
  readonly plainWay?: PlainWay | undefined;
  /** The way since the previous point, by the length and the pace of the steps. */
  readonly steppedMeters?: number | undefined;
  readonly ascent?: Ascent | undefined;
  readonly stay?: Stay | undefined;
  /** Milliseconds since the epoch. */
  readonly lastStepTime?: number | undefined;
}

/** A place that the user hasn't clearly left since that time. */
interface Stay {
  readonly place: TrackPoint;
  /** Milliseconds since the epoch. */
  readonly since: number;
}

interface Ascent {
  /** Smoothed, in metres. */
  readonly height: number;
  /** The top of the present climb, or the lowest place after it. */
  readonly turn: number;
  readonly isUp: boolean;
}

type Totals = Pick<LocalActivityRecord, 'totalDistanceMeter' | 'activeCalories'>;

export type MetricsChange =
  | { type: 'time'; duration: number }
  | { type: 'position'; point: TrackPoint; now?: number; body: WorkoutBodyInfo }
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
    case 'position': {
      const { point, now = point.time.getTime(), body } = change;
      const stay = followStay(metrics.stay, point, now);
      return { ...addPosition({ ...metrics, stay }, point, now, body), positionSeenAt: now };
    }
    case 'steps':
      return addSteps(metrics, change);
    case 'pause':
      return beginMetrics(metrics.activity);
  }
}

function addPosition(
  metrics: WorkoutMetrics,
  point: TrackPoint,
  now: number,
  { weightKilograms }: WorkoutBodyInfo,
): WorkoutMetrics {
  const { activity, previousPoint: from, counted } = metrics;
  const { plainWay = beginPlainWay(point) } = metrics;
  const { ascent = { height: point.elevationMeter, turn: point.elevationMeter, isUp: false } } =
    metrics;
  const start = { ...metrics, previousPoint: point, steppedMeters: 0 };
  if (!from) return { ...start, ascent, plainWay, counted: activity };
  if (isResting(metrics, point, now)) return metrics;

  const bySpeed = measureWayBySpeed(from, point);
  // Pedalling counts as steps, too.
  const isRide = findSpeed(from, point) * 3.6 >= fastestRunKmh;
  const steppedMeters = isRide ? 0 : (metrics.steppedMeters ?? 0);
  const nextWay =
    bySpeed === undefined
      ? extendPlainWay(plainWay, from, point, steppedMeters)
      : skipInPlainWay(plainWay, point);
  const meters = bySpeed ?? nextWay.length - plainWay.length;
  // Negative after the clock was set back.
  const seconds = Math.max(0, (point.time.getTime() - from.time.getTime()) / 1000);
  // After a time in the background, only the last steps are known.
  const minStepped = seconds > maxSpeedSpan ? meters / 2 : 0;
  const isBySteps = bySpeed === undefined && steppedMeters > minStepped;
  const way = isBySteps ? steppedMeters : meters;
  const speed = isBySteps || seconds > maxSpeedSpan ? way / seconds : findSpeed(from, point);
  const climb = point.elevationMeter - from.elevationMeter;
  const coefficient = sportCoefficient(speed, climb, meters);
  const calories = weightKilograms * (seconds / 3600) * coefficient * 1000;
  const { gain, ...nextAscent } = followHeight(ascent, point.elevationMeter, meters);
  const next = withDistance(activity, counted.totalDistanceMeter + meters, {
    maxSpeed: Math.max(activity.maxSpeed, point.speed),
    activeCalories: Math.max(activity.activeCalories, counted.activeCalories + calories),
    totalElevationMeter: activity.totalElevationMeter + gain,
  });
  return { ...start, activity: next, ascent: nextAscent, plainWay: nextWay, counted: next };
}

/** In metres. GPS heights swing by less, also on flat ways. */
const minClimb = 8;
const smoothedMeters = 50;

/** Counts a climb as a whole, once it is higher than the errors. */
function followHeight(
  { height, turn, isUp }: Ascent,
  elevation: number,
  meters: number,
): Ascent & { gain: number } {
  // The first positions often come without a height, which is 0 then.
  if (height === 0) return { height: elevation, turn: elevation, isUp, gain: 0 };
  const next = height + (elevation - height) * Math.min(1, meters / smoothedMeters);
  const rise = next - turn;
  if (rise > (isUp ? 0 : minClimb)) return { height: next, turn: next, isUp: true, gain: rise };
  if (rise < (isUp ? -minClimb : 0)) return { height: next, turn: next, isUp: false, gain: 0 };
  return { height: next, turn, isUp, gain: 0 };
}

const restAfterMs = 60_000;
/** In metres. Inaccurate positions jump farther. */
const minStayReach = 30;
const stayReachPerAccuracy = 4;
/** In metres per second. */
const maxRestSpeed = 1;

function followStay(stay: Stay | undefined, point: TrackPoint, now: number): Stay {
  const reach = Math.max(minStayReach, stayReachPerAccuracy * point.accuracy);
  return stay && measureMeters(stay.place, point) < reach ? stay : { place: point, since: now };
}

/** GPS tells some speed and some way also at rest. So nothing counts after a minute at one place without a step. */
function isResting(
  { lastStepTime, stay }: WorkoutMetrics,
  { isSpeedMeasured, speed }: TrackPoint,
  now: number,
): boolean {
  // The clock may have been set back meanwhile.
  const isLongAgo = (time = 0) => Math.abs(now - time) > restAfterMs;
  const isFast = isSpeedMeasured && speed > maxRestSpeed;
  return !isFast && isLongAgo(lastStepTime) && isLongAgo(stay?.since);
}

/** In metres per second. Some phones report 0 now and then during a slow walk. */
const findSpeed = (from: TrackPoint, to: TrackPoint) =>
  from.speed > 0 && to.speed > 0 ? (from.speed + to.speed) / 2 : Math.max(from.speed, to.speed);

/** Positions come every two seconds. After this time, steps take over. */
const positionGapMs = 3000;
const stepPerHeight = 0.415;
/** Fast steps are long steps, in walks and in runs. The pace is in steps per second. */
const stepPerHeightAndPace = 0.22;
/** Events that come late come together. */
const minStepMs = 300;
/** A longer time between two steps is a rest. */
const maxStepMs = 2000;

function addSteps(
  metrics: WorkoutMetrics,
  { count, now, body }: Extract<MetricsChange, { type: 'steps' }>,
): WorkoutMetrics {
  if (count <= 0) return metrics;
  const { positionSeenAt, lastStepTime = now } = metrics;
  const activity = {
    ...metrics.activity,
    totalStepCount: metrics.activity.totalStepCount + count,
  };
  const height = body.heightCentimeters / 100;
  const meters = height * stepPerHeight * count;
  const passed = Math.max(0, now - lastStepTime);
  const msPerStep = passed / count;
  const isPaceKnown = msPerStep >= minStepMs && msPerStep <= maxStepMs;
  const stepLength = isPaceKnown ? stepPerHeightAndPace * (1000 / msPerStep) : stepPerHeight;
  const steppedMeters = (metrics.steppedMeters ?? 0) + height * stepLength * count;
  const nextMetrics = { ...metrics, activity, steppedMeters, lastStepTime: now };
  const isPositionMissing = !positionSeenAt || now - positionSeenAt > positionGapMs;
  if (!isPositionMissing) return nextMetrics;

  const hours = Math.min(passed, count * maxStepMs) / 3_600_000;
  const next = withDistance(activity, activity.totalDistanceMeter + meters, {
    activeCalories:
      activity.activeCalories + body.weightKilograms * hours * coefficients.walk * 1000,
  });
  return { ...nextMetrics, activity: next };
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
