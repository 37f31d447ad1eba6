/*
 * Checks `LocationTracker` with a fake provider: which fixes become points, how often the provider
 * is started, and which log lines are written. The tests emit fixes and errors on the provider's
 * streams themselves and read the results from `points` and `lines`. A fake Worker collects the
 * log lines, and the fixed clock makes their dates predictable.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { forgetLogs } from '../files/fileLogger';
import type { LogCommand } from '../files/logCommand';
import { type CurrentLocation, emptyCurrentLocation } from './currentLocation';
import { EventBroadcaster } from './eventBroadcaster';
import type { LocationError, LocationProvider } from './locationProvider';
import { LocationTracker } from './locationTracker';
import { createEmptyTrackPoint, isEmptyTrackPoint, type TrackPoint } from './trackPoint';

/**
 * The negative speed shows that points never go below 0.
 */
const fix = { ...emptyCurrentLocation, latitude: 30.25, longitude: 120.15, speed: -1.5 };
const lines: string[] = [];

beforeEach(() => {
  // Months count from 0, so 2 is March, as in the expected log path.
  vi.useFakeTimers({ now: new Date(2026, 2, 5, 7, 8, 9) });
  lines.length = 0;
  vi.stubGlobal(
    'Worker',
    class {
      postMessage(order: LogCommand) {
        if (order.kind === 'append') lines.push(`${order.path} ${order.line}`);
      }
    },
  );
});
afterEach(() => {
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

function createTracker(isAllowed = true) {
  const provider = {
    currentLocation: emptyCurrentLocation,
    currentLocationStream: new EventBroadcaster<CurrentLocation>(),
    locationErrorStream: new EventBroadcaster<LocationError>(),
    startContinuousLocation: vi.fn(async () => isAllowed),
    stopLocation: vi.fn(),
  };
  // The cast is enough because the tracker touches just these five members. Add a member here when
  // the tracker starts to use it.
  const tracker = new LocationTracker(provider as unknown as LocationProvider);
  const points: TrackPoint[] = [];
  tracker.points.listen((point) => points.push(point));
  return { provider, tracker, points };
}

it('starts once for two callers and emits each fix until it is stopped', async () => {
  const { provider, tracker, points } = createTracker();
  // The first call runs up to its await and has set its flag by then, so the second finds a start
  // in progress and returns. Hence the order of the log lines below.
  await Promise.all([tracker.start(), tracker.start()]);
  expect(provider.startContinuousLocation).toHaveBeenCalledTimes(1);

  provider.currentLocationStream.emit(fix);
  // An error is logged but makes no point.
  provider.locationErrorStream.emit({ code: '2', message: 'tunnel' });
  expect(points).toMatchObject([{ latitude: 30.25, longitude: 120.15, speed: 0 }]);
  expect(tracker.newestPoint).toBe(points[0]);

  tracker.stop();
  provider.currentLocationStream.emit(fix);
  expect(points).toHaveLength(1);
  const texts = ['begin start', 'begin start', 'is starting', 'start successed'];
  expect(lines.slice(0, 4)).toEqual(
    texts.map((text) => `logging/location/2026-03-05 2026-03-05 07:08:09: ${text}`),
  );
  // The last line is "stop", so the error is the one before it. The fix emitted after the stop has
  // added none.
  expect(lines.at(-2)).toMatch(/定位错误 code 2 message tunnel$/);
});

it('emits the last known position first, and nothing without the permission', async () => {
  const known = createTracker();
  // Must be set before `start`, which reads it once when it begins to follow.
  known.provider.currentLocation = fix;
  await known.tracker.start();
  expect(known.points).toHaveLength(1);

  const refused = createTracker(false);
  refused.provider.currentLocation = fix;
  await refused.tracker.start();
  expect(refused.points).toEqual([]);
});

it('writes no logs after they were deleted, until the next start', async () => {
  const { provider, tracker } = createTracker();
  await tracker.start();
  // The tracker still holds its logger, but that one must write nothing more, neither for the fix
  // nor for the stop. The next `start` opens another.
  await forgetLogs();
  lines.length = 0;
  provider.currentLocationStream.emit(fix);
  tracker.stop();
  expect(lines).toEqual([]);
  await tracker.start();
  // "begin start" and "start successed".
  expect(lines).toHaveLength(2);
});

it('recognises an empty point with any time', () => {
  const empty = createEmptyTrackPoint(new Date(0));
  expect(isEmptyTrackPoint(empty)).toBe(true);
  expect(isEmptyTrackPoint({ ...empty, speed: 1 })).toBe(false);
});
