import { distanceKm } from '#/platform/location/distance';
import { isEmptyTrackPoint, type TrackPoint } from '#/platform/location/trackPoint';
import type { RecordingStatus } from './recordingStatus';

export interface FilterAnswer {
  isAccepted: boolean;
  /** For the log: why the point was dropped, or a warning. */
  remarks: string[];
}

interface Situation {
  status: RecordingStatus;
  /** The duration of the workout, without pauses. */
  elapsedSeconds: number;
  /** The last accepted point. */
  previous: TrackPoint;
}

const minStepMs = 2000;
/** An older position isn't late: the phone's clock was set back. */
const maxLateMs = 10_000;
/** GPS needs this time to become accurate. */
const settlingSeconds = 10;
/** In metres. A less accurate position counts only if the distance to the last one is larger than its error. */
export const goodAccuracy = 20;
const fairAccuracy = 50;
/** Less accurate positions come from the mobile network and can be kilometres off. */
const maxAccuracy = 100;
/** GPS jitter while standing still: up to twice the accuracy, and at least this distance. */
const minWayMeters = 15;
/** 100 km/h in metres per second. Faster moves are GPS errors. */
const maxSpeed = 28;
/** In seconds. A longer move isn't an error: the person is in a fast train, or has left it. */
const maxErrorTime = 300;
const oddClimb = 15;
const oddSpeedUp = 3;
const oddSpeed = 10;

/** Decides whether a position becomes part of the track. */
export function filterGpsPoint(
  point: TrackPoint,
  { status, elapsedSeconds, previous }: Situation,
): FilterAnswer {
  const isOngoing = status === 'ongoing';
  const isSettled = elapsedSeconds > settlingSeconds;
  const { accuracy } = point;
  const describe = () => JSON.stringify(point);
  const drop = (remark: string): FilterAnswer => ({ isAccepted: false, remarks: [remark] });

  if (isSameFix(point, previous)) return drop('feed 相同丢弃');
  if (accuracy <= 0) return drop('定位精度非法 丢弃当前点');
  const passed = point.time.getTime() - previous.time.getTime();
  const isClockSetBack = passed < -maxLateMs;
  if (isOngoing && passed < minStepMs && !isClockSetBack) {
    return drop(`当前位置更新频率在2s以内属于不合理的移动  ${describe()}`);
  }
  const meters = distanceKm(previous, point) * 1000;
  const isNear = meters < Math.max(minWayMeters, 2 * accuracy);
  const isBad = accuracy > (isSettled ? goodAccuracy : fairAccuracy);
  if (isOngoing && isBad && (isNear || accuracy > maxAccuracy)) {
    return drop(`定位精度太差，且不是刚开始运动  ${describe()}`);
  }
  if (isOngoing && !isClockSetBack && isImpossible(meters, previous, point)) {
    return drop(`两点之间的移动太快 丢弃当前点  ${describe()}`);
  }
  const isStanding = previous.speed <= 0 && point.speed <= 0;
  if (isOngoing && isSettled && isStanding && isNear) {
    return drop(`相邻的两个点速度都是0 抛弃  ${describe()}`);
  }

  const remarks: string[] = [];
  if (Math.abs(point.elevationMeter - previous.elevationMeter) > oddClimb) {
    remarks.push('相邻的两个点海拔相差超过15m');
  }
  if (point.speed > previous.speed * oddSpeedUp) remarks.push('相邻的两个点 速度相差大于3倍');
  if (isOngoing && point.speed > oddSpeed)
    remarks.push(`当前速度太快，可能是异常状态  ${describe()}`);
  return { isAccepted: true, remarks };
}

/** Subtracts the possible error of both positions. */
function isImpossible(meters: number, previous: TrackPoint, point: TrackPoint): boolean {
  if (isEmptyTrackPoint(previous)) return false;
  const seconds = (point.time.getTime() - previous.time.getTime()) / 1000;
  if (seconds > maxErrorTime) return false;
  return meters - previous.accuracy - point.accuracy > maxSpeed * seconds;
}

const comparedFields = [
  'longitude',
  'latitude',
  'elevationMeter',
  'speed',
  'accuracy',
  'bearing',
] as const;

/** Some phones report the same fix again with a new time. */
const isSameFix = (point: TrackPoint, previous: TrackPoint) =>
  comparedFields.every((field) => point[field] === previous[field]);
