/*
 * Drives the real view model through whole workouts, with the platform, dialogs, toasts and upload
 * replaced by fakes and the store running on an in-memory IndexedDB. Positions go in through the
 * mocked tracker and time moves by fake timers, so `walk` produces one metre per second. The fakes
 * read queued dialog answers from `phone` and leave their effects there for the assertions. Models
 * of all tests share one tracker and one tab lock, so each must leave before the next test begins.
 */
import 'fake-indexeddb/auto';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { distanceKm } from '#/platform/location/distance';
import type { TrackPoint } from '#/platform/location/trackPoint';
import { ActivityRepository } from '../store/ActivityRepository';
import { TogetherPlayViewModel } from './TogetherPlayViewModel';

/**
 * `vi.mock` factories run before the ordinary top-level code, so the object they share must be
 * hoisted as well.
 */
const phone = vi.hoisted(() => ({
  /** The user's answers to the dialogs, in order. */
  answers: [] as ('left' | 'right' | undefined)[],
  toasts: [] as string[],
  openedId: '',
  upload: vi.fn(async () => true),
  isScreenKept: false,
  // Runs while a dialog is open. `beforeEach` doesn't reset it, so a test that replaces it must
  // put it back.
  whileAsked: async () => {},
}));
vi.mock('#/platform/location/locationTracker', async () => {
  const { EventBroadcaster } = await import('#/platform/location/eventBroadcaster');
  const points = new EventBroadcaster<TrackPoint>();
  const locationTracker = {
    points,
    start: async () => {},
    stop: () => {},
    writeLog: () => {},
    // Read from the broadcaster on each access: a test that clears `latestValue` gets a phone
    // without a position.
    get newestPoint() {
      return points.latestValue;
    },
  };
  return { locationTracker };
});
vi.mock('#/platform/files/fileLogger', () => ({
  openFileLogger: () => ({ write: () => {}, writeLine: () => {} }),
  forgetLog: () => {},
}));
vi.mock('#/platform/wakeLock/keepScreenOn', () => ({
  keepScreenOn: () => {
    phone.isScreenKept = true;
    return () => {
      phone.isScreenKept = false;
    };
  },
}));
vi.mock('#/services/locator', async (original) => ({
  ...(await original<object>()),
  // Without a profile, the energy computation uses the default body of 180 cm and 75 kg.
  getService: () => ({ getCurrentUserProfile: () => undefined }),
}));
vi.mock('#/widgets/dialog/confirmDialog', () => ({
  askInConfirmDialog: async () => {
    await phone.whileAsked();
    // An empty queue gives undefined, which the view model takes as a cancelled dialog.
    return phone.answers.shift();
  },
}));
vi.mock('#/widgets/toast/toasts', () => ({
  showLoadingWhile: (_: string, action: Promise<unknown>) => action,
  showTextToast: (text: string) => phone.toasts.push(text),
  showToastWithOptions: ({ text }: { text: string }) => phone.toasts.push(text),
}));
vi.mock('../routes', () => ({
  openPlayDetail: ({ activityId }: { activityId: string }) => {
    phone.openedId = activityId;
  },
}));
vi.mock('../store/syncLocalActivity', () => ({
  // Returns a stop function because the model calls it in `leave`.
  keepUploading: () => () => {},
  syncLocalActivity: phone.upload,
}));

const start = Date.parse('2026-05-01T08:00:00+08:00');
const { locationTracker } = await import('#/platform/location/locationTracker');
const document = Object.assign(new EventTarget(), { visibilityState: 'visible' });
const models: TogetherPlayViewModel[] = [];
/**
 * The database survives from test to test. A new user for each test keeps unfinished workouts of
 * earlier ones from being offered.
 */
let people = 0;
let userId = '';
/** The position, in metres along a line. */
let meters = 0;
/** A fake of the lock between tabs. */
let lockHolder: Promise<void> | undefined;

beforeEach(() => {
  // Only the date and intervals are faked. `setImmediate` must stay real, or `waitForStore` would
  // never return.
  vi.useFakeTimers({ toFake: ['Date', 'setInterval', 'clearInterval'], now: start });
  vi.stubGlobal('document', document);
  vi.stubGlobal('window', new EventTarget());
  vi.stubGlobal('navigator', {
    locks: {
      // Like the Web Locks API when a lock is requested only if available: a second caller gets
      // null at once, and the first holds the lock until the promise of its callback settles.
      request: async (_: string, __: object, use: (lock: unknown) => Promise<void> | undefined) => {
        if (lockHolder) return use(null);
        lockHolder = use({});
        await lockHolder;
        lockHolder = undefined;
      },
    },
  });
  people += 1;
  userId = `person ${people}`;
  Object.assign(phone, { answers: [], toasts: [], openedId: '' });
  meters = 0;
  // Without a first position, `requestWorkoutStart` would refuse to start.
  stand(meters);
});
afterEach(async () => {
  // Leaving releases the lock and the tracker listeners, so it has to happen while the fake clock
  // and the stubbed globals are still in place.
  await Promise.all(models.splice(0).map((model) => model.leave()));
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/** The latest write of any tab. */
let saving: Promise<void> | undefined;

/** Waits for all pending writes. */
async function waitForStore(): Promise<void> {
  // Lets promise callbacks that are already queued run first, so that a write they begin is the
  // one in `saving`.
  await new Promise(setImmediate);
  await saving;
}

function openTab(): TogetherPlayViewModel {
  const repository = new ActivityRepository(userId);
  const save = repository.saveProgress.bind(repository);
  // Replaced on the instance, so the model's own writes pass through here and can be awaited.
  repository.saveProgress = (...progress) => {
    saving = save(...progress);
    return saving;
  };
  const model = new TogetherPlayViewModel(repository);
  models.push(model);
  return model;
}

function stand(meters: number): void {
  locationTracker.points.emit({
    longitude: 120.1,
    latitude: 30.2 + meters / 111_195,
    time: new Date(),
    elevationMeter: 0,
    speed: 1,
    bearing: 0,
    accuracy: 5,
  });
}

function walk(seconds: number): void {
  // The clock moves before the position, so each position is a second younger and a metre further
  // than the one before. While recording, a position less than two seconds after the last accepted
  // one is dropped, so about every second one enters the track.
  for (let second = 0; second < seconds; second += 1) {
    vi.advanceTimersByTime(1000);
    meters += 1;
    stand(meters);
  }
}

/**
 * If the user has an unfinished workout, an answer must be queued before this call, or the start
 * counts as cancelled.
 */
async function begin(model: TogetherPlayViewModel): Promise<void> {
  expect(await model.requestWorkoutStart()).toBe(true);
  // Positions also arrive during the countdown.
  meters += 1;
  stand(meters);
  model.beginWorkoutAfterCountdown();
}

/** Returns the longest distance between two successive positions, in metres. */
const findLongestLeap = (stretch: readonly TrackPoint[]): number =>
  Math.max(...stretch.map((to, index) => 1000 * distanceKm(stretch[index - 1] ?? to, to)));

const readMeters = (model: TogetherPlayViewModel) =>
  model.currentActivity.getValue()?.totalDistanceMeter;

it('records a workout from the start to its page', async () => {
  const model = openTab();
  const [first, second] = await Promise.all([
    model.requestWorkoutStart(),
    model.requestWorkoutStart(),
  ]);
  // The second call fails because the first sets `isDeciding` before it waits for anything.
  expect([first, second, model.status.getValue()]).toEqual([true, false, 'readying']);
  expect(() => model.pauseWorkout()).toThrow('不允许暂停未开始的活动');
  model.beginWorkoutAfterCountdown();
  walk(60);
  model.pauseWorkout();
  walk(600);
  model.resumeWorkout();
  walk(60);
  model.pauseWorkout();
  // 60 s + 60 s. The 600 s and 600 m of the pause count for neither figure.
  expect(model.elapsed.getValue()).toBe(120_000);
  expect(readMeters(model)).toBeGreaterThan(110);
  expect(readMeters(model)).toBeLessThan(121);
  expect((await model.readWay()).length).toBe(2);

  // No answer is queued, so this stop is cancelled: the workout stays paused and the screen stays
  // on.
  await model.stopWorkout();
  expect([model.status.getValue(), phone.isScreenKept]).toEqual(['suspend', true]);
  phone.answers = ['left'];
  // Read before the stop, which clears `currentActivity`.
  const id = model.currentActivity.getValue()?.id;
  await model.stopWorkout();
  expect(model.status.getValue()).toBe('none');
  expect(phone).toMatchObject({ openedId: id, isScreenKept: false });
  expect(phone.upload).toHaveBeenLastCalledWith(model.repository, id);
  // The faked upload doesn't touch the store, so the workout is still listed as unsynced.
  expect(await model.repository.listUnsyncedLocalActivities()).toMatchObject([
    { id, finished: true, duration: 120_000 },
  ]);
});

/** Simulates a killed app: nothing more is written. */
async function kill(model: TogetherPlayViewModel): Promise<void> {
  // Otherwise `leave` would pause and flush the workout, and the seconds that a kill loses would
  // be saved.
  model.repository.saveProgress = async () => {};
  await model.leave();
}

it('loses at most two seconds each time the app is killed, and continues', async () => {
  const kills = 30;
  let model = openTab();
  await begin(model);
  for (let count = 1; count <= kills; count += 1) {
    const already = { time: model.elapsed.getValue(), meters: readMeters(model) ?? 0 };
    // `walk` is synchronous, so writes proceed only at the waits between the steps. The
    // alternating 717 and 718 seconds put the kill at both phases of the two-second rhythm of
    // accepted positions.
    for (const seconds of [717 + (count % 2), 1, 1]) {
      walk(seconds);
      await waitForStore();
    }
    // Spreads the kills within a second: 337 ms, 674 ms, 11 ms and so on. The first round thus
    // lives 718 + 1 + 1 + 0.337 = 720.337 s.
    const breath = (count * 337) % 1000;
    vi.advanceTimersByTime(breath);
    await kill(model);
    const lived = 719 + (count % 2) + breath / 1000;

    // A minute and 60 m pass while the app is dead. Neither may count.
    vi.advanceTimersByTime(60_000);
    meters += 60;
    stand(meters);
    model = openTab();
    phone.answers = ['right'];
    await begin(model);
    expect(model.gap.getValue()).toMatchObject({ until: new Date(), isCounted: false });
    const seconds = (model.elapsed.getValue() - already.time) / 1000;
    expect(lived - seconds).toBeLessThanOrEqual(2);
    // At one metre per second, lived seconds can be compared directly with metres.
    expect(lived - ((readMeters(model) ?? 0) - already.meters)).toBeLessThanOrEqual(2);
  }
  walk(10);
  const way = await model.readWay();
  expect(way).toHaveLength(kills + 1);
  expect(way.flat().length).toBeGreaterThan(kills * 358);
  // Accepted positions are about 2 m apart. A section joined across a kill would show a leap of
  // some 60 m.
  expect(Math.max(...way.map(findLongestLeap))).toBeLessThan(3);
});

it.each([
  ['keeps and sends', 60, 1],
  ['forgets', 20, 0],
])(
  '%s an unfinished workout of %d seconds when the person begins a new one',
  async (_, seconds, kept) => {
    const before = openTab();
    await begin(before);
    walk(seconds);
    await before.leave();
    const id = (await before.repository.findLatestUnfinishedActivity())?.id;

    vi.advanceTimersByTime(86_400_000);
    stand(meters);
    const model = openTab();
    phone.answers = ['left'];
    // The mock is shared by all tests and still holds their calls.
    phone.upload.mockClear();
    await begin(model);
    expect(model.elapsed.getValue()).toBe(0);
    const finished = await model.repository.listUnsyncedLocalActivities();
    expect(finished.map((workout) => workout.id)).toEqual(kept ? [id] : []);
    expect(phone.upload).toHaveBeenCalledTimes(kept);
    // The stop is dated to the last recorded second, not to the next day, when the user chose. A
    // deleted workout has no events left.
    const events = await model.repository.listEvents(id ?? '');
    expect(events.at(-1)).toEqual(
      kept ? { type: 'stop', time: new Date(start + seconds * 1000) } : undefined,
    );
  },
);

it('does not start if the user goes back or the session ends meanwhile', async () => {
  const before = openTab();
  await begin(before);
  walk(20);
  await before.leave();
  expect(await before.repository.findLatestUnfinishedActivity()).toMatchObject({
    duration: 20_000,
  });

  const model = openTab();
  // The model leaves while the dialog is open, so even the answer to continue must not start
  // anything.
  phone.whileAsked = () => model.leave();
  phone.answers = ['right'];
  expect(await model.requestWorkoutStart()).toBe(false);
  phone.whileAsked = async () => {};
  const next = openTab();
  // Cancelled for lack of an answer. It must also release the lock, or the next request would
  // fail.
  expect(await next.requestWorkoutStart()).toBe(false);
  phone.answers = ['right'];
  expect(await next.requestWorkoutStart()).toBe(true);
  expect(next.elapsed.getValue()).toBe(20_000);
});

it('reports that the phone cannot store the workout', async () => {
  const model = openTab();
  await begin(model);
  // Only one write fails. The flush in `readWay` then goes through to the real store and clears
  // the flag.
  vi.spyOn(model.repository, 'saveProgress').mockRejectedValueOnce(new Error('disk full'));
  walk(3);
  await vi.waitFor(() => expect(phone.toasts).toEqual(['运动记录存不进手机，请检查存储空间']));
  await model.readWay();
  expect(model.isStoreFailing.getValue()).toBe(false);
});

it('lets only one browser tab record', async () => {
  const model = openTab();
  await begin(model);
  const other = openTab();
  expect(await other.requestWorkoutStart()).toBe(false);
  expect(phone.toasts).toEqual(['另一个窗口正在记录运动，请回到那里继续']);
  // Too short to be kept, so the stop discards it and the other tab can start without a dialog.
  walk(20);
  model.pauseWorkout();
  phone.answers = ['left'];
  await model.stopWorkout();
  expect(await model.repository.findLatestUnfinishedActivity()).toBeUndefined();
  expect(await other.requestWorkoutStart()).toBe(true);
});

it('counts the time and the way in the background, and knows the gap in the track', async () => {
  const model = openTab();
  await begin(model);
  walk(10);
  const show = (visibilityState: string) => {
    Object.assign(document, { visibilityState });
    document.dispatchEvent(new Event('visibilitychange'));
  };
  show('hidden');
  // Moves the date without running any interval, as when the browser suspends a hidden page. The
  // clock has to catch up from the date.
  vi.setSystemTime(start + 310_000);
  show('visible');
  expect(model.elapsed.getValue()).toBe(310_000);
  expect(model.gap.getValue()).toEqual({
    from: new Date(start + 10_000),
    until: new Date(start + 310_000),
    isCounted: true,
  });

  // The phone is locked again before it has found its position.
  model.pauseWorkout();
  vi.advanceTimersByTime(1_800_000);
  // 400 m is within reach in the 300 s recorded in the background, so it counts although it's
  // found in the pause. The 800 m after it doesn't.
  stand(400);
  stand(800);
  expect([model.status.getValue(), model.elapsed.getValue()]).toEqual(['suspend', 310_000]);
  expect(readMeters(model)).toBeCloseTo(400, -2);
  expect((await model.readWay()).map((stretch) => stretch.length)).toEqual([6]);

  // This time, the person goes home by bus.
  model.resumeWorkout();
  show('hidden');
  vi.advanceTimersByTime(300_000);
  show('visible');
  model.pauseWorkout();
  vi.advanceTimersByTime(1_800_000);
  // More than 8 km in 300 recorded seconds can only be a ride, so nothing is added.
  stand(9000);
  expect(readMeters(model)).toBeCloseTo(400, -2);

  // The person goes on before the phone has found its position.
  vi.advanceTimersByTime(60_000);
  model.resumeWorkout();
  show('hidden');
  vi.advanceTimersByTime(600_000);
  show('visible');
  // The last position is over 3 s old at the resume, so the section has no starting point yet. As
  // 600 m in 600 s is plausible, the search adds 9000 as a late start, and the distance grows from
  // 400 to 1000.
  stand(9600);
  expect(readMeters(model)).toBeCloseTo(1000, -2);

  // After a ride, too.
  model.pauseWorkout();
  vi.advanceTimersByTime(1_800_000);
  model.resumeWorkout();
  show('hidden');
  vi.advanceTimersByTime(600_000);
  show('visible');
  // Over 20 km in 600 s is out of reach: the old position isn't added as a start, and the new one
  // begins the section without distance.
  stand(30_000);
  expect(readMeters(model)).toBeCloseTo(1000, -2);
});

it('does not start before the first position', async () => {
  locationTracker.points.latestValue = undefined;
  const model = openTab();
  expect(await model.requestWorkoutStart()).toBe(false);
  expect(phone.toasts).toEqual(['未获取到当前位置信息，无法开始运动']);
  // The permission check comes before the position check, so its refusal adds no second toast.
  expect(await model.requestWorkoutStart(async () => false)).toBe(false);
  expect(phone.toasts).toHaveLength(1);
});
