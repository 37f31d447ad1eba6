/*
 * Stores workouts that phones upload and shows them again, alone or as a list. An upload is kept
 * as figures plus the whole message in base64, which getActivity later decodes into events.
 * Workouts without a recording get both parts made up: estimateFigures supplies the figures and
 * walkAgain the events. Finished workouts go through describeWorkout, whereas the open one is
 * described on its own as started and online.
 */
import { create, fromBinary, type MessageInitShape, toBinary } from '@bufbuild/protobuf';
import { timestampMs } from '@bufbuild/protobuf/wkt';
import { toWgs84Message } from '#/platform/location/datum';
import {
  ActivitySchema,
  ActivityState,
  ActivityType,
  ActivityView,
  type EventSchema,
  Kind,
  type LocalActivity,
  LocalActivitySchema,
  TogetherService,
} from '#/proto/gen/together_pb';
import { ApiError, type Call } from '../call.ts';
import { implement } from '../rpc.ts';
import { cancelOpenWorkout, findOpenWorkout } from '../rules/openWorkouts.ts';
import { storeWorkout, sumDistance } from '../rules/workouts.ts';
import { makeWalk } from '../walker/madeWalk.ts';
import { toTimestamp } from '../world/time.ts';
import type { Workout } from '../world/workouts.ts';
import { pageOf } from './paging.ts';
import { describePetConfig } from './pets.ts';
import { toPosition } from './routes.ts';
import { addShyPet, describePetSummary } from './workoutPets.ts';

export const workoutMethods = implement(TogetherService, {
  /** The intervals at which phones send their position and the figures of their workout. */
  getConfig: (_, call) => ({
    locationUpdateInterval: { seconds: 5n },
    activitySummaryUpdateInterval: { seconds: 10n },
    petConfig: describePetConfig(call),
  }),

  uploadLocalActivity({ activitySummary, activityType, localActivity }, call) {
    if (!activitySummary || !localActivity) {
      throw new ApiError(400, 'NO_WORKOUT', '没有收到运动记录');
    }
    const seconds = Number(activitySummary.duration?.seconds ?? 0n);
    // The times and the line come from the events, the figures from the phone's summary. The
    // message is stored in full because listEvents reads the events back from it.
    const workout = storeWorkout(
      call.database,
      call.person.id,
      {
        ...readEvents(localActivity, seconds),
        seconds,
        meters: activitySummary.totalDistanceMeters,
        climb: activitySummary.totalClimbMeters,
        localId: localActivity.localId,
        sport: activityType,
        steps: activitySummary.totalStepCount,
        topSpeed: activitySummary.maxSpeedMetersPerSecond,
        energy: activitySummary.totalWorkKilojoules,
        message: Buffer.from(toBinary(LocalActivitySchema, localActivity)).toString('base64'),
      },
      Date.now(),
    );
    return { activity: describeWorkout(workout, call) };
  },

  getActivity({ activityId, view }, call) {
    const workout = findWorkout(activityId, call);
    // create() turns the made-up events into complete messages, which the pet functions need to
    // read. Events that were decoded from a recording are messages already.
    const { events } = create(ActivitySchema, { events: listEvents(workout) });
    // The events are needed for the pet summary even if the view doesn't ask for them. The shy pet
    // is added only to the list that is sent; the summary counts it by itself.
    return {
      activity: {
        ...describeWorkout(workout, call),
        events: view === ActivityView.FULL ? addShyPet(workout, events, call) : [],
      },
      petSummary: describePetSummary(workout, events, call),
    };
  },

  listActivitiesByUser({ userId, pagination, kind }, call) {
    // Without a userId, the caller's own workouts are listed.
    const personId = userId || call.person.id;
    const workouts = call.database.workouts.filter((workout) => workout.personId === personId);
    // Finished workouts are described as local, so a request for online ones gets an empty page.
    // The negated start puts the newest first.
    const { page, nextCursor } = pageOf(
      kind === Kind.ONLINE ? [] : workouts,
      pagination,
      ({ startedAt }) => [-startedAt],
    );
    return {
      items: page.map((workout) => ({ activity: describeWorkout(workout, call) })),
      nextCursor,
    };
  },

  getCurrentActivity(_, { database, person }) {
    // Having no open workout is a normal case and gives an empty answer, not an error.
    const workout = findOpenWorkout(database, person.id);
    if (!workout) return {};
    const startTime = toTimestamp(workout.startedAt);
    return {
      activity: {
        id: workout.id,
        createTime: startTime,
        startTime,
        type: ActivityType.HIKING,
        state: ActivityState.STARTED,
        kind: Kind.ONLINE,
      },
    };
  },

  cancelActivity({ activityId }, { database, person }) {
    cancelOpenWorkout(database, person.id, activityId);
    return {};
  },
});

function findWorkout(id: string, { database }: Call): Workout {
  const workout = database.workouts.get(id);
  if (workout) return workout;
  throw new ApiError(404, 'ACTIVITY_NOT_FOUND', '没有找到这次运动');
}

/** Without events, the time of the upload is the end of the workout. */
function readEvents({ events }: LocalActivity, seconds: number) {
  // Takes the first and last timestamps as start and end, so the events are expected in order of
  // time. If none has a timestamp, the start is counted back from now: 1800 seconds give a start
  // 1,800,000 ms ago.
  const times = events.flatMap(({ timestamp }) => (timestamp ? timestampMs(timestamp) : []));
  const endedAt = times.at(-1) ?? Date.now();
  return {
    startedAt: times[0] ?? endedAt - seconds * 1000,
    endedAt,
    line: events.flatMap(({ choice }) => {
      // Other kinds of events fall back to an empty object, so record is undefined and the event
      // adds no point to the line.
      const { record } = choice.case === 'locationUpdated' ? choice.value : {};
      const position = toPosition(record?.locationWgs84);
      return position ? [position] : [];
    }),
  };
}

/**
 * Metres per step, used to estimate the number of steps from the distance.
 */
const walkingStride = 0.7;
const runningStride = 1.05;
/** In metres per second: a slower workout counts as a walk. */
const minRunSpeed = 2.5;

/** Estimated for a person of average weight. */
function estimateFigures({ meters, seconds, routeId }: Workout) {
  // Dividing by at least 1 keeps a workout of 0 seconds from giving an infinite speed. For
  // example, 5000 m in 1500 s are 3.33 m/s, which is a run with 5000 / 1.05 = 4762 steps. 3600 m
  // in an hour are 1 m/s, a walk with 3600 / 0.7 = 5143 steps.
  const speed = meters / Math.max(1, seconds);
  const isRun = speed > minRunSpeed;
  // The sport depends on the route and not on the speed: a fast workout along a route is still a
  // hike, though its steps and energy are those of a run.
  return {
    sport: routeId ? ActivityType.HIKING : ActivityType.RUNNING,
    steps: Math.round(meters / (isRun ? runningStride : walkingStride)),
    topSpeed: speed,
    energy: Math.round(62_000 * (seconds / 3600) * (isRun ? 11.2 : 3)),
  };
}

/**
 * Rests count towards the stop time but not towards the duration: 1800 seconds with a rest of 300
 * stop 2100 seconds after the start and last 1800. The average speed therefore leaves out rests,
 * and it is 0 for a workout of 0 seconds. Figures from the phone win over estimates.
 */
export function describeWorkout(workout: Workout, call: Call) {
  const { id, startedAt, seconds, restSeconds = 0, meters, climb, map, routeId } = workout;
  const { sport, steps, topSpeed, energy } = workout.recording ?? estimateFigures(workout);
  return {
    id,
    createTime: toTimestamp(startedAt),
    startTime: toTimestamp(startedAt),
    stopTime: toTimestamp(startedAt + (seconds + restSeconds) * 1000),
    type: sport,
    state: ActivityState.STOPPED,
    kind: Kind.LOCAL,
    routeId,
    summary: {
      totalDistanceMeters: meters,
      duration: { seconds: BigInt(seconds) },
      avgSpeedMetersPerSecond: seconds && meters / seconds,
      maxSpeedMetersPerSecond: topSpeed,
      totalClimbMeters: climb,
      accumulatedTotalDistanceMeters: sumDistance(call.database, workout),
      activityMapImage: map ? { url: call.link(map) } : undefined,
      // The app sends and shows calories in this field.
      totalWorkKilojoules: energy,
      totalStepCount: steps,
    },
  } satisfies MessageInitShape<typeof ActivitySchema>;
}

type Events = MessageInitShape<typeof EventSchema>[];

/**
 * Recorded events are decoded from the base64 message that uploadLocalActivity stored, so both
 * must use the same schema and encoding.
 */
function listEvents(workout: Workout): Events {
  const { recording } = workout;
  if (!recording) return walkAgain(workout);
  return fromBinary(LocalActivitySchema, Buffer.from(recording.message, 'base64')).events;
}

/** More positions would make the page of a long workout slow. */
const maxPositions = 3000;

/** Makes up the recording of a workout, with one rest half-way. */
function walkAgain({
  id,
  track = [],
  startedAt,
  seconds,
  restSeconds = 0,
  meters,
}: Workout): Events {
  const half = seconds / 2;
  // The rest is placed at half the distance, which the walker reaches after half the seconds at
  // this even speed. That matches the pause below. The id as seed makes the walk come out the same
  // each time.
  const walk = makeWalk({
    line: track,
    speed: meters / seconds,
    startedAt,
    rests: [[meters / 2, restSeconds]],
    drift: 3,
    seed: id,
  });
  const at = (second: number) => toTimestamp(startedAt + second * 1000);
  // The interval grows with the length of the workout: up to 9000 seconds it stays at 3, while
  // 18,000 seconds give 6.
  const positions = walk.readings(Math.max(3, Math.ceil(seconds / maxPositions))).map((reading) => {
    const timestamp = toTimestamp(reading.time.getTime());
    const record = {
      timestamp,
      locationWgs84: toWgs84Message(reading),
      elevationMeter: reading.elevationMeter,
      speedMetersPerSecond: reading.speed,
    };
    return { timestamp, choice: { case: 'locationUpdated' as const, value: { record } } };
  });
  // Seconds count from the start of the workout, rests included.
  const isBefore = (second: number) => (event: (typeof positions)[number]) =>
    timestampMs(event.timestamp) < startedAt + second * 1000;
  const end = seconds + restSeconds;
  const manual = { manual: true };
  // The pause starts half-way through the moving time and ends when the rest is over.
  const pause: Events = [
    { timestamp: at(half), choice: { case: 'activityPaused', value: manual } },
    { timestamp: at(half + restSeconds), choice: { case: 'activityResumed', value: manual } },
  ];
  // Readings from during the rest are dropped. With 1800 seconds and a rest of 300, those from
  // second 900 up to 1200 are left out, and the pause and resume events stand in their place.
  // Without a rest both filters split at the same second, so no reading is lost or doubled.
  return [
    { timestamp: at(0), choice: { case: 'activityStarted', value: {} } },
    ...positions.filter(isBefore(half)),
    ...(restSeconds ? pause : []),
    ...positions.filter((event) => !isBefore(half + restSeconds)(event)),
    { timestamp: at(end), choice: { case: 'activityStopped', value: {} } },
  ];
}
