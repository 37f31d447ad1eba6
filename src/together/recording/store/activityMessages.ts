import { create, type MessageInitShape } from '@bufbuild/protobuf';
import { timestampDate, timestampFromDate } from '@bufbuild/protobuf/wkt';
import { toWgs84Message, wgs84ToGcj02 } from '#/platform/location/datum';
import type { TrackPoint } from '#/platform/location/trackPoint';
import {
  type Activity,
  ActivitySchema,
  ActivityState,
  type ActivitySummary,
  ActivitySummarySchema,
  ActivityType,
  type Event,
  EventSchema,
  Kind,
  type Record,
} from '#/proto/gen/together_pb';
import type { LocalActivityRecord, RecordingEvent } from './localActivity';

/** A workout of this phone as the backend's lists would tell it, for the pages that show both. */
export function buildLocalActivityMessage(activity: LocalActivityRecord): Activity {
  const { id, beginTime, duration } = activity;
  const startTime = timestampFromDate(beginTime);
  return create(ActivitySchema, {
    id,
    createTime: startTime,
    startTime,
    stopTime: timestampFromDate(new Date(beginTime.getTime() + duration)),
    type: ActivityType.RUNNING,
    state: ActivityState.STOPPED,
    summary: buildLocalActivitySummary(activity),
    kind: Kind.LOCAL,
  });
}

/** Only the backend knows how far the person has come in all their workouts. */
export function buildLocalActivitySummary(activity: LocalActivityRecord): ActivitySummary {
  return create(ActivitySummarySchema, {
    totalDistanceMeters: activity.totalDistanceMeter,
    duration: { seconds: BigInt(Math.floor(activity.duration / 1000)) },
    avgSpeedMetersPerSecond: activity.avgSpeed,
    maxSpeedMetersPerSecond: activity.maxSpeed,
    totalClimbMeters: activity.totalElevationMeter,
    // Whatever the field is called, everybody reads thousandths of a kilocalorie there.
    totalWorkKilojoules: activity.activeCalories,
    totalStepCount: activity.totalStepCount,
  });
}

export function recordingEventToProtoEvent(event: RecordingEvent): Event {
  return create(EventSchema, {
    timestamp: timestampFromDate(event.time),
    choice: toChoice(event),
  });
}

/** An event as the backend tells it; none for those that no workout of a phone has. */
export function protoEventToRecordingEvent({
  timestamp,
  choice,
}: Event): RecordingEvent | undefined {
  const time = timestamp ? timestampDate(timestamp) : new Date(0);
  switch (choice.case) {
    case 'locationUpdated': {
      const { record } = choice.value;
      const point = record && readRecord(record, time);
      return point && { type: 'changeLocation', time, point };
    }
    case 'activityStarted':
      return { type: 'start', time };
    case 'activityPaused':
      return { type: 'pause', time };
    case 'activityResumed':
      return { type: 'resume', time };
    case 'activityStopped':
      return { type: 'stop', time };
    default:
      return undefined;
  }
}

/** Phones without a position have sent zeros. */
function readRecord(record: Record, time: Date): TrackPoint | undefined {
  const { locationWgs84: place, elevationMeter, speedMetersPerSecond: speed } = record;
  if (!place?.latitude || !place.longitude) return undefined;
  const { latitude, longitude } = wgs84ToGcj02(place);
  return { latitude, longitude, time, elevationMeter, speed, bearing: 0, accuracy: -1 };
}

type Choice = NonNullable<MessageInitShape<typeof EventSchema>['choice']>;

function toChoice(event: RecordingEvent): Choice {
  switch (event.type) {
    case 'changeLocation':
      return { case: 'locationUpdated', value: { record: toRecord(event.point) } };
    case 'start':
      return { case: 'activityStarted', value: {} };
    case 'pause':
      return { case: 'activityPaused', value: { manual: true } };
    case 'resume':
      return { case: 'activityResumed', value: { manual: true } };
    case 'stop':
      return { case: 'activityStopped', value: {} };
  }
}

const toRecord = (point: TrackPoint) => ({
  timestamp: timestampFromDate(point.time),
  locationWgs84: toWgs84Message(point),
  elevationMeter: point.elevationMeter,
  speedMetersPerSecond: point.speed,
  heartRateBpm: 0,
});
