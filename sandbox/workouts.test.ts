/*
 * Tests workouts through the sandbox's public calls, as a phone would make them. The first tests
 * upload a recorded walk, built once from test readings, and compare what comes back with what was
 * sent. The later ones read workouts that the sandbox already holds and check that their events,
 * distances and pets agree with their summaries. All tests share one sandbox, so they compare
 * differences or look for ids instead of counting on an empty history.
 */
import { create } from '@bufbuild/protobuf';
import { timestampMs } from '@bufbuild/protobuf/wkt';
import { expect, test } from 'vitest';
import { gcj02ToWgs84, toWgs84Message } from '#/platform/location/datum';
import { distanceKm } from '#/platform/location/distance';
import {
  type Activity,
  ActivityState,
  ActivityType,
  ActivityView,
  Kind,
  LocalActivitySchema,
  TogetherService,
} from '#/proto/gen/together_pb';
import { clientOf, logIn } from './testClient.ts';
import { provideSandbox } from './testSandbox.ts';
import { testWalks } from './walker/testWalks.ts';
import { toTimestamp } from './world/time.ts';

const sandbox = provideSandbox();

async function enter(cellphone: string) {
  const { sessionId, profile } = await logIn(sandbox.url, cellphone);
  return { id: profile?.id ?? '', together: clientOf(sandbox.url, TogetherService, sessionId) };
}

const readings = testWalks.straight.readings();
const seconds = Math.round(testWalks.straight.seconds);
/**
 * About 83 minutes ago, so a walk of up to 73 minutes and the pause after it still end in the
 * past.
 */
const startedAt = Date.now() - 5_000_000;

/** Ends with a pause of ten minutes. */
const events = [
  { timestamp: toTimestamp(startedAt), choice: { case: 'activityStarted' as const, value: {} } },
  ...readings.map((reading, index) => {
    // One reading every two seconds: the first has the time of the start event, and the one with
    // index 3 comes 6 seconds later.
    const timestamp = toTimestamp(startedAt + index * 2000);
    const locationWgs84 = toWgs84Message(reading);
    const record = { timestamp, locationWgs84, elevationMeter: 12, speedMetersPerSecond: 1.25 };
    return { timestamp, choice: { case: 'locationUpdated' as const, value: { record } } };
  }),
  {
    timestamp: toTimestamp(startedAt + (seconds + 600) * 1000),
    choice: { case: 'activityStopped' as const, value: {} },
  },
];

/**
 * The summary is fixed and doesn't follow from `recorded`, so a test can tell which of the two a
 * figure came from.
 */
const upload = (localId: string, recorded = events) => ({
  activityType: ActivityType.RUNNING,
  activitySummary: {
    totalDistanceMeters: 3000,
    duration: { seconds: BigInt(seconds) },
    maxSpeedMetersPerSecond: 1.5,
    totalClimbMeters: 4,
    totalWorkKilojoules: 140_000,
    totalStepCount: 4200,
  },
  localActivity: { localId, events: recorded },
});

test('an uploaded workout is stored once, complete, and visible to everybody', async () => {
  const [walker, friend] = [await enter('13800000003'), await enter('13800000002')];
  const { activity } = await walker.together.callUploadLocalActivity(upload('first'));
  const again = await walker.together.callUploadLocalActivity(upload('first'));
  // Compares only the activity and takes any other field from `again` itself. Without an activity
  // the expected value is undefined, and the test fails.
  expect(again).toEqual(activity && { ...again, activity });
  const others = await friend.together.callUploadLocalActivity(upload('first'));
  // A local id counts per person: the same one from somebody else makes another activity.
  expect(others.activity?.id).not.toBe(activity?.id);

  expect(activity).toMatchObject({ state: ActivityState.STOPPED, kind: Kind.LOCAL });
  expect(timestampMs(activity?.startTime as never)).toBe(startedAt);
  // The stop time follows the stop event and so includes the pause, which `duration` leaves out.
  expect(timestampMs(activity?.stopTime as never)).toBe(startedAt + (seconds + 600) * 1000);

  for (const { together } of [walker, friend]) {
    const { items } = await together.callListActivitiesByUser({ userId: walker.id });
    expect(items[0]?.activity).toEqual(activity);
    expect(items.filter((item) => item.activity?.id === activity?.id)).toHaveLength(1);
    const request = { activityId: activity?.id, view: ActivityView.FULL };
    const full = (await together.callGetActivity(request)).activity;
    expect(full?.summary).toEqual(activity?.summary);
    // `create` turns the plain objects into messages, the form in which the reply arrives.
    expect(full?.events).toEqual(create(LocalActivitySchema, { events }).events);
  }

  const { activity: next } = await walker.together.callUploadLocalActivity(upload('second'));
  const sumOf = (one?: Activity) => one?.summary?.accumulatedTotalDistanceMeters ?? 0;
  // The repeated upload must not count: if it did, the total would grow by 6000 here.
  expect(sumOf(next) - sumOf(activity)).toBe(3000);
});

test('accepts a workout without positions, but not one without an id', async () => {
  const { together } = await enter('13800000003');
  const { activity } = await together.callUploadLocalActivity(upload('indoors', []));
  expect(activity?.summary?.totalStepCount).toBe(4200);
  expect(activity?.summary?.activityMapImage).toBeUndefined();
  await expect(together.callUploadLocalActivity(upload(''))).rejects.toMatchObject({
    code: 'NO_LOCAL_ID',
  });
  // An upload is already finished, so it must not appear as a workout in progress.
  expect((await together.callGetCurrentActivity({})).activity).toBeUndefined();
});

test("people's walks are as long, and take as long, as their figures say", async () => {
  const { id, together } = await enter('13800000001');
  const { items } = await together.callListActivitiesByUser({ userId: id });
  expect(items.length).toBeGreaterThan(3);
  for (const { activity } of items) {
    const request = { activityId: activity?.id, view: ActivityView.FULL };
    const { events = [], summary } = (await together.callGetActivity(request)).activity ?? {};
    const times = events.map(({ timestamp }) => (timestamp ? timestampMs(timestamp) : 0));
    // `toSorted` sorts a copy, so this holds only if the events already came in order. Equal times
    // are allowed.
    expect(times).toEqual(times.toSorted((one, other) => one - other));
    expect(times.at(-1)).toBe(activity?.stopTime && timestampMs(activity.stopTime));
    const places = events.flatMap(({ choice }) =>
      choice.case === 'locationUpdated' ? (choice.value.record?.locationWgs84 ?? []) : [],
    );
    // The first place has none before it and is measured against itself, which adds 0. The factor
    // turns kilometres into metres.
    const length = places.reduce(
      (sum, at, index) => sum + 1000 * distanceKm(places[index - 1] ?? at, at),
      0,
    );
    // One digit allows a difference of less than 0.05, so a walk of 3000 m may be off by nearly
    // 150 m. A missing distance divides by 0 and fails.
    expect(length / (summary?.totalDistanceMeters ?? 0)).toBeCloseTo(1, 1);
  }
});

test('pets have the place where they were found, and raise the vitality of the carried one', async () => {
  const { id, together } = await enter('13800000002');
  const { items } = await together.callListActivitiesByUser({ userId: id });
  const workouts = await Promise.all(
    items.map(({ activity }) =>
      together.callGetActivity({ activityId: activity?.id, view: ActivityView.FULL }),
    ),
  );
  const withPets = workouts.filter(({ petSummary }) => petSummary?.capturedPets.length);
  expect(withPets.length).toBeGreaterThan(1);
  for (const { activity, petSummary } of withPets) {
    const caught = petSummary?.capturedPets ?? [];
    const seen = activity?.events.flatMap(({ choice }) =>
      choice.case === 'attachablePoints' ? choice.value.points : [],
    );
    // Two caught pets and three points left on the map must give a vitality of 2 and 5 encounters.
    expect(petSummary).toMatchObject({
      vitalityGained: caught.length,
      encounteredPetCount: caught.length + (seen?.length ?? 0),
    });
    const places = activity?.events.flatMap(({ choice }) =>
      choice.case === 'locationUpdated' ? (choice.value.record?.locationWgs84 ?? []) : [],
    );
    for (const { captureLocationGcj02: place } of caught) {
      // Pets have GCJ-02 coordinates and the walk has WGS-84. In China the two lie hundreds of
      // metres apart, far more than the five metres allowed below.
      const at = place && gcj02ToWgs84(place);
      const nearest = Math.min(...(places ?? []).map((step) => distanceKm(step, at as never)));
      expect(nearest).toBeLessThan(0.005);
    }
  }
});
