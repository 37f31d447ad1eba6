/*
 * Translates between workouts on the phone and the protobuf messages of the backend. Figures go
 * one way, from a local record to a summary, which also becomes part of the activity message.
 * Events go both ways, and their positions change datum on the way: GCJ-02 on the phone, WGS-84 in
 * messages. No state is kept here, so calls may come in any order.
 */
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

/** Converts a local workout to the backend's message, for lists that show both. */
export function buildLocalActivityMessage(activity: LocalActivityRecord): Activity {
  // `duration` leaves out pauses, so the stop time is the begin plus the active time: a start at
  // 8:00 and 30 active minutes give 8:30, however long the pauses were.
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

/** Without the totals of all workouts, which only the backend knows. */
export function buildLocalActivitySummary(activity: LocalActivityRecord): ActivitySummary {
  // `BigInt` throws on a fraction, so the milliseconds are cut to whole seconds first: 90,700
  // becomes 90n.
  return create(ActivitySummarySchema, {
    totalDistanceMeters: activity.totalDistanceMeter,
    duration: { seconds: BigInt(Math.floor(activity.duration / 1000)) },
    avgSpeedMetersPerSecond: activity.avgSpeed,
    maxSpeedMetersPerSecond: activity.maxSpeed,
    totalClimbMeters: activity.totalElevationMeter,
    // Despite its name, the field has thousandths of a kilocalorie.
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

/** Converts an event of the backend. Undefined for kinds that phones don't record. */
export function protoEventToRecordingEvent({
  timestamp,
  choice,
}: Event): RecordingEvent | undefined {
  // An event without a timestamp is kept, with the start of 1970 as its time.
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

/** Older apps have sent zeros when there was no position. */
function readRecord(record: Record, time: Date): TrackPoint | undefined {
  const { locationWgs84: place, elevationMeter, speedMetersPerSecond: speed } = record;
  // A zero in either coordinate counts as no position, just like a missing place. The caller then
  // returns undefined for the whole event.
  if (!place?.latitude || !place.longitude) return undefined;
  const { latitude, longitude } = wgs84ToGcj02(place);
  // Bearing and accuracy aren't taken from the message and get fixed values. The time is that of
  // the event, not one from the record.
  return { latitude, longitude, time, elevationMeter, speed, bearing: 0, accuracy: -1 };
}

type Choice = NonNullable<MessageInitShape<typeof EventSchema>['choice']>;

/**
 * There is no default case, so under strict null checks a new event type doesn't compile until it
 * is handled here.
 */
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
