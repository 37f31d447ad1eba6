/*
 * Drives the pull-to-refresh state machine through its public methods. Fake timers are needed
 * because snapping and closing each wait for a timeout. One helper records the published modes and
 * the last offset, another plays a whole pull; the tests run the timers and then compare modes,
 * offsets or refresh calls.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { RefreshIndicator } from './RefreshIndicator';

beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

function watch(refresh: () => unknown) {
  const indicator = new RefreshIndicator(refresh);
  const modes: unknown[] = [];
  let distance = 0;
  indicator.subscribe(({ mode, value }) => {
    // Each move publishes again, so repeats of the same mode are collapsed.
    if (mode !== modes.at(-1)) modes.push(mode);
    distance = value;
  });
  return { indicator, modes, getDistance: () => distance };
}

function pull(indicator: RefreshIndicator, ...distances: number[]) {
  indicator.startPull();
  for (const distance of distances) indicator.pullTo(distance);
  indicator.release();
}

// A pull arms from 140 * 2 / 3 on, about 93.3: 80 cancels, 100 refreshes. Going back to 20 doesn't
// disarm it.
it.each([
  { distances: [80], refreshes: 0, course: ['drag', 'canceled', undefined] },
  {
    distances: [100],
    refreshes: 1,
    course: ['drag', 'armed', 'snap', 'refresh', 'done', undefined],
  },
  {
    distances: [100, 20],
    refreshes: 1,
    course: ['drag', 'armed', 'snap', 'refresh', 'done', undefined],
  },
])(
  'refreshes $refreshes times after a pull through $distances',
  async ({ distances, refreshes, course }) => {
    const refresh = vi.fn();
    const { indicator, modes } = watch(refresh);
    pull(indicator, ...distances);
    await vi.runAllTimersAsync();
    expect(refresh).toHaveBeenCalledTimes(refreshes);
    expect(modes).toEqual(course);
  },
);

it('follows a pull down to 160 and stays at 100 while refreshing', async () => {
  let finish = () => {};
  const { indicator, getDistance } = watch(
    () => new Promise<void>((resolve) => (finish = resolve)),
  );
  indicator.startPull();
  indicator.pullTo(400);
  expect(getDistance()).toBe(160);

  indicator.release();
  // This passes the snap delay; the refresh then waits for `finish`, which holds the offset at
  // 100.
  await vi.runAllTimersAsync();
  expect(getDistance()).toBe(100);
  finish();
  await vi.runAllTimersAsync();
  expect(getDistance()).toBe(0);
});

it('refreshes once when it is triggered again while running', async () => {
  const refresh = vi.fn();
  const { indicator } = watch(refresh);
  const first = indicator.trigger();
  expect(indicator.trigger()).toBe(first);
  // Has no effect: a pull starts only while no mode is set, and here it is `snap`.
  pull(indicator, 100);
  // The snap delay is a fake timer, so `first` would never settle without this.
  await vi.runAllTimersAsync();
  await first;
  expect(refresh).toHaveBeenCalledTimes(1);
});

it.each([
  ['answers false', async () => false],
  ['throws', () => Promise.reject(new Error('unreachable'))],
])('closes after a refresh that %s, ready for the next pull', async (_, fail) => {
  vi.spyOn(console, 'warn').mockReturnValue();
  const refresh = vi.fn(fail);
  const { indicator, modes } = watch(refresh);
  pull(indicator, 100);
  await vi.runAllTimersAsync();
  expect(modes.slice(-3)).toEqual(['error', 'canceled', undefined]);

  pull(indicator, 100);
  await vi.runAllTimersAsync();
  expect(refresh).toHaveBeenCalledTimes(2);
});
