/*
 * Tests the upload of stored workouts with a real repository on an in-memory IndexedDB, while the
 * backend client, the current user and the log files are mocked. Each test records a workout, sets
 * how the backend answers, and then checks the result, the request or what is still listed as
 * unsent. Workouts and the module's notes of running and refused uploads outlast a single test, so
 * the order of the tests matters.
 */
import 'fake-indexeddb/auto';
import { beforeEach, expect, it, vi } from 'vitest';
import { ApiCallError, newNetworkError } from '#/data/errors';
import type { RpcCallOptions } from '#/data/postRpc';
import { gcj02ToWgs84 } from '#/platform/location/datum';
import type { UploadLocalActivityRequest } from '#/proto/gen/together_pb';
import { listUnsentWorkouts } from '../shared/unsentWorkouts';
import { ActivityRepository } from './ActivityRepository';
import type { RecordingEvent } from './localActivity';
import { findRefusal, syncLocalActivity } from './syncLocalActivity';

/**
 * Vitest moves `vi.mock` calls above the imports, so the object their factories use has to be
 * hoisted as well.
 */
const backend = vi.hoisted(() => ({ upload: vi.fn(), person: 'Lin' }));
vi.mock('#/data/clients', () => ({
  togetherClient: () => ({ callUploadLocalActivity: backend.upload }),
}));
vi.mock('#/services/locator', async (original) => ({
  ...(await original<object>()),
  getService: () => ({ getCurrentUserProfile: () => ({ id: backend.person }) }),
}));
vi.mock('#/platform/files/fileLogger', () => ({
  formatLogDate: () => '',
  openFileLogger: () => ({ write: () => {} }),
}));

const time = new Date('2026-05-01T08:00:00Z');
const place = { latitude: 30.25, longitude: 120.15 };
const point = { ...place, time, elevationMeter: 8, speed: 1.2, bearing: 0, accuracy: 5 };
/**
 * The times are all equal, so the order checked after the upload has to come from the order of
 * storing.
 */
const events: RecordingEvent[] = [
  { type: 'start', time },
  { type: 'changeLocation', time, point },
  { type: 'pause', time },
  { type: 'resume', time },
  { type: 'stop', time },
];

/**
 * Shared by the tests: a workout that one test leaves unsent is still there in the next.
 */
const repository = new ActivityRepository('Lin');
async function record({ finished = true } = {}): Promise<string> {
  const activity = await repository.createLocalActivity(time);
  await repository.saveProgress(
    { ...activity, duration: 90_700, totalDistanceMeter: 250, finished },
    events,
  );
  return activity.id;
}

beforeEach(() => {
  backend.person = 'Lin';
  backend.upload.mockReset().mockResolvedValue({});
});

it('uploads a workout once for several callers, with all its events in order', async () => {
  const id = await record();
  // The second call comes while the first upload is running and gets the same promise. Hence two
  // times true, but one request.
  const answers = await Promise.all([
    syncLocalActivity(repository, id),
    syncLocalActivity(repository, id),
  ]);
  expect(answers).toEqual([true, true]);
  // The workout is marked as synced by now, so the answer is false without another request.
  expect(await syncLocalActivity(repository, id)).toBe(false);
  expect(backend.upload).toHaveBeenCalledTimes(1);

  const [request, options] = backend.upload.mock.lastCall as [
    UploadLocalActivityRequest,
    RpcCallOptions,
  ];
  expect(options.timeoutMs).toBe(60_000);
  expect(request.activitySummary).toMatchObject({
    duration: { seconds: 90n },
    totalDistanceMeters: 250,
    accumulatedTotalDistanceMeters: 250,
  });
  const sent = request.localActivity?.events ?? [];
  expect(sent.map(({ choice }) => choice.case)).toEqual([
    'activityStarted',
    'locationUpdated',
    'activityPaused',
    'activityResumed',
    'activityStopped',
  ]);
  // Stored positions are in GCJ-02, so the message must have the converted coordinates, not those
  // of `place`.
  const { latitude, longitude } = gcj02ToWgs84(place);
  expect(sent[1]?.choice.value).toMatchObject({
    record: { locationWgs84: { latitude, longitude }, elevationMeter: 8 },
  });
});

it('keeps a workout after a failed upload, and can retry', async () => {
  const id = await record();
  backend.upload.mockRejectedValueOnce(newNetworkError('tunnel'));
  expect(await syncLocalActivity(repository, id)).toBe(false);
  expect((await repository.listUnsyncedLocalActivities()).map((one) => one.id)).toContain(id);
  expect(await syncLocalActivity(repository, id)).toBe(true);
});

it('lists a workout as unsent only if it still can’t be sent', async () => {
  const id = await record();
  const listIds = async () => (await listUnsentWorkouts('Lin')).map((workout) => workout.id);
  backend.upload.mockRejectedValue(newNetworkError('tunnel'));
  expect(await listIds()).toContain(id);
  backend.upload.mockResolvedValue({});
  expect(await listIds()).toEqual([]);

  vi.useFakeTimers({ toFake: ['setTimeout'] });
  const slowId = await record();
  // Resolves when the backend is called, whose answer then never comes. Waiting for it makes sure
  // that the clock moves on only while the upload hangs, and the listing must still end after 3000
  // ms.
  const hasBegun = new Promise<void>((resolve) => {
    backend.upload.mockImplementation(() => {
      resolve();
      return new Promise(() => {});
    });
  });
  const listing = listIds();
  await hasBegun;
  await vi.advanceTimersByTimeAsync(3000);
  expect(await listing).toEqual([slowId]);
  vi.useRealTimers();
});

it('remembers why the backend has refused a workout, until the next try', async () => {
  const id = await record();
  const refusal = new ApiCallError(400, {}, 'BAD_FIGURES', '这条运动记录的数据不对');
  // Two answers in order: the refusal is remembered, then the network error of the second try
  // clears it, as that says nothing about the workout itself.
  backend.upload.mockRejectedValueOnce(refusal).mockRejectedValueOnce(newNetworkError('tunnel'));
  await syncLocalActivity(repository, id);
  expect(findRefusal(id)).toContain('这条运动记录的数据不对');
  await syncLocalActivity(repository, id);
  expect(findRefusal(id)).toBeUndefined();
});

it('uploads neither unfinished workouts nor those of another user', async () => {
  expect(await syncLocalActivity(repository, await record({ finished: false }))).toBe(false);
  const id = await record();
  // The user changes after recording, so the current id no longer equals the repository's
  // `userId`, and the upload stops before the backend is called.
  backend.person = 'Zhou';
  expect(await syncLocalActivity(repository, id)).toBe(false);
  expect(backend.upload).not.toHaveBeenCalled();
});
