import { distanceKm } from '#/platform/location/distance';
import { isEmptyTrackPoint, type TrackPoint } from '#/platform/location/trackPoint';
import type { RecordingStatus } from './recordingStatus';

export interface FilterAnswer {
  isAccepted: boolean;
  /** For the log: why the point is dropped, or what is odd about it. */
  remarks: string[];
}

interface Situation {
  status: RecordingStatus;
  /** Of the workout, without its pauses. */
  elapsedSeconds: number;
  /** The last one that was accepted. */
  previous: TrackPoint;
}

const shortestStepMs = 2000;
/** Phones need a moment under the open sky until they know the place well. */
const settlingSeconds = 10;
/** In metres. A worse position counts only when it is farther away than it can be wrong. */
export const goodAccuracy = 20;
const fairAccuracy = 50;
/** Worse ones come from the network, and may lie in another part of the town. */
const maxAccuracy = 100;
/** Fixes stray from somebody who sits still by twice their accuracy, and so far at least. */
const minWayMeters = 15;
/** Metres per second: 100 km/h. No sport is faster, so the phone is wrong. */
const maxSpeed = 28;
const oddClimb = 15;
const oddSpeedUp = 3;
const oddSpeed = 10;

/** Tells whether a position is good enough to become part of the workout. */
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
  if (isOngoing && point.time.getTime() - previous.time.getTime() < shortestStepMs) {
    return drop(`当前位置更新频率在2s以内属于不合理的移动  ${describe()}`);
  }
  const meters = distanceKm(previous, point) * 1000;
  const isNear = meters < Math.max(minWayMeters, 2 * accuracy);
  const isBad = accuracy > (isSettled ? goodAccuracy : fairAccuracy);
  if (isOngoing && isBad && (isNear || accuracy > maxAccuracy)) {
    return drop(`定位精度太差，且不是刚开始运动  ${describe()}`);
  }
  if (isOngoing && isImpossible(meters, previous, point)) {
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

/** Both places may be wrong by their accuracy. */
function isImpossible(meters: number, previous: TrackPoint, point: TrackPoint): boolean {
  if (isEmptyTrackPoint(previous)) return false;
  const seconds = (point.time.getTime() - previous.time.getTime()) / 1000;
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
