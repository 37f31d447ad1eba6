/*
 * Tests how workouts are stored, against an IndexedDB in memory that the first import installs
 * globally. Small helpers build events and records from a number of seconds after a fixed start,
 * so expectations can be written as short lists of numbers. Some tests use the repository alone,
 * others drive it through the writer to check order, failure and closing. The last one needs no
 * database, as it only splits events into sections.
 */
import 'fake-indexeddb/auto';
import { openDB } from 'idb';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { openUserObjectStore } from '#/data/stores/localDatabase';
import { ValueNotifier } from '#/services/notifier';
import { ActivityRepository } from './ActivityRepository';
import type { LocalActivityRecord, RecordingEvent } from './localActivity';
import { readWay } from './readWay';
import { WorkoutWriter } from './WorkoutWriter';

const start = Date.parse('2026-05-01T08:00:00+08:00');
const at = (second: number) => new Date(start + second * 1000);
const happen = (type: 'start' | 'pause' | 'resume' | 'stop', second: number): RecordingEvent => ({
  type,
  time: at(second),
});
/**
 * The latitude grows with the second, so each position differs: `walk(2)` is at 30.20002.
 */
const walk = (second: number): RecordingEvent => ({
  type: 'changeLocation',
  time: at(second),
  point: {
    longitude: 120.1,
    latitude: 30.2 + second / 1e5,
    time: at(second),
    elevationMeter: 12,
    speed: 1.2,
    bearing: 0,
    accuracy: 6,
  },
});

let repository: ActivityRepository;
/**
 * Each test gets a new user id, so workouts left by an earlier test don't show up in its lists.
 */
let people = 0;
beforeEach(() => {
  people += 1;
  repository = new ActivityRepository(`person ${people}`);
});
afterEach(() => vi.useRealTimers());

const grow = (activity: LocalActivityRecord, seconds: number): LocalActivityRecord => ({
  ...activity,
  duration: seconds * 1000,
  totalDistanceMeter: seconds * 1.2,
});

it('finds the unfinished workout with all its events', async () => {
  const older = await repository.createLocalActivity(at(-3600));
  const activity = await repository.createLocalActivity(at(0));
  await repository.saveProgress(grow(activity, 2), [happen('start', 0), walk(2)]);
  // The older workout is written after the newer one has begun, which shows that the begin time
  // decides which is the latest, not the order of writes.
  await repository.saveProgress(older, [walk(-3000)]);
  await repository.saveProgress(grow(activity, 4), [walk(4)]);

  const found = await repository.findLatestUnfinishedActivity();
  expect(found).toEqual(grow(activity, 4));
  expect(await repository.listEvents(activity.id)).toEqual([happen('start', 0), walk(2), walk(4)]);
  expect(await repository.listUnsyncedLocalActivities()).toEqual([]);
  expect(await new ActivityRepository('somebody else').findLatestUnfinishedActivity()).toBe(
    undefined,
  );
});

it('lists finished workouts that are not uploaded, newest first', async () => {
  const finished = { finished: true };
  // Neither rising nor falling, so the expected order can only come from sorting.
  for (const day of [1, 3, 2]) {
    const activity = await repository.createLocalActivity(at(day * 86_400));
    await repository.saveProgress({ ...activity, ...finished }, []);
  }
  const list = await repository.listUnsyncedLocalActivities();
  expect(list.map(({ beginTime }) => beginTime)).toEqual([3, 2, 1].map((day) => at(day * 86_400)));

  const [sent] = list;
  await repository.markSynced(sent?.id ?? '', 'w1');
  expect(await repository.listUnsyncedLocalActivities()).toEqual(list.slice(1));
  expect(await repository.findLocalActivity(sent?.id ?? '')).toEqual({
    ...sent,
    syncStatus: 'synced',
    backendId: 'w1',
  });
});

it('deletes a discarded workout completely, and no other', async () => {
  const kept = await repository.createLocalActivity();
  await repository.saveProgress(kept, [walk(1)]);
  const activity = await repository.createLocalActivity();
  const writer = new WorkoutWriter(repository, new ValueNotifier(false));
  // None of these three calls is awaited before the next, so the discard meets a write already
  // under way and another one asked for after it. The late write must not bring the workout back,
  // because the writer is closed by then.
  writer.write(activity, walk(1), walk(2));
  const discarded = writer.discard(activity.id);
  writer.write(grow(activity, 3), walk(3));
  await discarded;
  await writer.flush();

  const { rows } = await openUserObjectStore(repository.userId);
  expect(await rows.getAllKeys('activities')).toEqual([kept.id]);
  // Counts stored batches, not single events. The one left belongs to the kept workout, since
  // creating a workout stores no batch.
  expect(await rows.count('events')).toBe(1);
});

it('reports a failed write, keeps the data, and retries', async () => {
  // Only these two are faked, so the test decides when the retry runs while other work goes on as
  // usual.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const activity = await repository.createLocalActivity();
  const isFailing = new ValueNotifier(false);
  const writer = new WorkoutWriter(repository, isFailing);
  const save = vi.spyOn(repository, 'saveProgress').mockRejectedValue(new Error('disk full'));
  writer.write(grow(activity, 1), happen('start', 0), walk(1));
  writer.write(grow(activity, 2), walk(2));
  await expect(writer.flush()).rejects.toThrow('disk full');
  expect(isFailing.getValue()).toBe(true);
  // Finishing first writes what is waiting. That fails, so the stop event at second 3 is never
  // queued and is absent from the events expected below.
  await expect(writer.finish({ ...activity, finished: true }, happen('stop', 3))).rejects.toThrow();

  save.mockRestore();
  await vi.runOnlyPendingTimersAsync();
  // Joins the queue behind the retry, so its write is complete before the checks.
  await writer.flush();
  expect(isFailing.getValue()).toBe(false);
  const events = [happen('start', 0), walk(1), walk(2)];
  expect(await repository.listEvents(activity.id)).toEqual(events);
  expect(await repository.findLocalActivity(activity.id)).toEqual(grow(activity, 2));

  const finished = { ...grow(activity, 4), finished: true };
  // `add` only queues. No record is waiting now, so `finish` stores this event and the stop
  // together with the final figures.
  writer.add(walk(4));
  await writer.finish(finished, happen('stop', 4));
  writer.write(grow(activity, 5));
  await writer.flush();
  expect(await repository.findLocalActivity(activity.id)).toEqual(finished);
  expect(await repository.listEvents(activity.id)).toEqual([...events, walk(4), happen('stop', 4)]);
});

it('keeps working in an old tab after a newer version has upgraded the database', async () => {
  const activity = await repository.createLocalActivity();
  const { name } = (await openUserObjectStore(repository.userId)).rows;
  // A higher version can open only once the older connections have closed. The repository's next
  // access must therefore open the database again instead of using a kept connection.
  const newer = await openDB(name, 99);
  await repository.saveProgress(grow(activity, 2), [walk(2)]);
  expect(await repository.findLocalActivity(activity.id)).toEqual(grow(activity, 2));
  newer.close();
});

it('has no track during a pause or before the start', () => {
  const points = (stretch: readonly { time: Date }[]) =>
    stretch.map(({ time }) => (time.getTime() - start) / 1000);
  // Seconds -1 and 60 lie outside a section. The resume at 90 has no positions before the next one
  // at 200, so its empty section is left out.
  const way = readWay([
    ...[walk(-1), happen('start', 0), walk(1), walk(2), happen('pause', 3), walk(60)],
    ...[happen('resume', 90), happen('resume', 200), walk(201), happen('stop', 202)],
  ]);
  expect(way.map(points)).toEqual([[1, 2], [201]]);
});
