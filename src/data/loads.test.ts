/*
 * Checks the rules for repeating, throttling and caching loads: how often a call runs, when a
 * stored value expires, and which of the cached and fetched answers a caller gets. The loads are
 * small fakes, and time is faked too, so a test moves the clock itself and then counts calls or
 * compares the answer.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { type CachePolicy, runCachedRequest, streamCachedRequest } from './cachedRequest';
import { CodedException } from './errors';
import {
  expiringValueToJson,
  isExpiringDataExpired,
  newExpiringData,
  parseCacheEntry,
} from './expiringValue';
import { RequestThrottle } from './requestThrottle';
import { runWithRetryPolicy } from './retry';
import {
  newEmptyViewState,
  newFailedViewState,
  newSuccessViewState,
  type ViewState,
} from './viewState';

// A pause in the tested code ends only when a test advances the clock, so waits of many seconds
// cost no real time.
beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

const failure = new CodedException('1', 'refused');

// The columns are the strategy, its interval, the expected number of calls and the fake time that
// they may take. With `numberOfRetries`, all 4 calls must happen without the clock moving.
test.each([
  ['numberOfRetries', 200, 4, 0],
  ['timeOut', 2000, 6, 12_000],
] as const)('%s gives up after its last attempt', async (strategy, intervalMs, attempts, endMs) => {
  const call = vi.fn(() => Promise.reject(failure));
  // The `catch` is attached before the clock moves. Otherwise the promise could reject during the
  // advance with no handler, which Vitest reports as an error. It also turns the error into a
  // value that can be compared.
  const end = runWithRetryPolicy(call, { strategy, intervalMs }).value.catch((error) => error);
  await vi.advanceTimersByTimeAsync(endMs);
  expect(await end).toBe(failure);
  expect(call).toHaveBeenCalledTimes(attempts);
});

test('does not retry a call that has taken longer than the limit for retries', async () => {
  const call = vi.fn(async () => {
    // The single call uses up 10 seconds before it fails, so the time is spent in the call and not
    // in pauses between calls.
    await new Promise((resolve) => setTimeout(resolve, 10_000));
    throw failure;
  });
  const { value } = runWithRetryPolicy(call, { strategy: 'numberOfRetries', intervalMs: 200 });
  const end = value.catch((error) => error);
  await vi.advanceTimersByTimeAsync(10_000);
  expect(await end).toBe(failure);
  expect(call).toHaveBeenCalledOnce();
});

test('does not retry after a bug', async () => {
  const call = vi.fn(() => Promise.reject(new TypeError('undefined is no function')));
  const { value } = runWithRetryPolicy(call, { strategy: 'numberOfRetries', intervalMs: 200 });
  // The clock isn't advanced here, so the error has to come through without waiting for a timer.
  await expect(value).rejects.toThrow(TypeError);
  expect(call).toHaveBeenCalledOnce();
});

test('doubles the delay of exponential retries until they are cancelled', async () => {
  const call = vi.fn(() => Promise.reject(failure));
  const run = runWithRetryPolicy(call, { strategy: 'exponential', intervalMs: 200 });
  const end = run.value.catch((error) => error);
  // The steps add up: one call until 399 ms, the second at 400 ms, the third 800 ms later at 1200
  // ms. So an interval of 200 gives pauses of 400 and 800.
  for (const [pauseMs, attempts] of [
    [399, 1],
    [1, 2],
    [800, 3],
  ] as const) {
    await vi.advanceTimersByTimeAsync(pauseMs);
    expect(call).toHaveBeenCalledTimes(attempts);
  }
  run.cancel();
  // The next pause would be 1600 ms. Going past it shows that no fourth call follows the
  // cancellation.
  await vi.advanceTimersByTimeAsync(1600);
  expect(await end).toMatchObject({ code: '86506' });
  expect(call).toHaveBeenCalledTimes(3);
});

test('returns an answer that could not be cached', async () => {
  // Stands for a full browser storage. `fresh` is declared further down, which works because the
  // test body runs only after the whole module has been evaluated.
  const writer = () => Promise.reject(new DOMException('full', 'QuotaExceededError'));
  const request = { policy: 'networkFirst', fetcher: async () => fresh, writer } as const;
  expect(await runCachedRequest(request)).toBe(fresh);
});

test('does not throttle longer after the clock was set back', async () => {
  const throttle = new RequestThrottle(3000);
  const load = async () => {
    // Sets the clock back by an hour while the load runs. By wall time, the second call then comes
    // 3,597,000 ms before the first one, so a plain comparison of dates would block it for about
    // an hour.
    vi.setSystemTime(Date.now() - 3_600_000);
  };
  await throttle.runThrottled(load);
  await vi.advanceTimersByTimeAsync(3000);
  expect(await throttle.runThrottled(async () => 'loaded')).toBe('loaded');
});

test('drops calls within the throttle time, except for another key', async () => {
  const throttle = new RequestThrottle(3000);
  const load = vi.fn(async () => 'loaded');
  expect(await throttle.runThrottled(load, 'a')).toBe('loaded');
  expect(await throttle.runThrottled(load, 'a')).toBeUndefined();
  expect(await throttle.runThrottled(load, 'b')).toBe('loaded');
  // Exactly 3000 ms is enough: the throttle time has ended at its limit.
  await vi.advanceTimersByTimeAsync(3000);
  expect(await throttle.runThrottled(load, 'b')).toBe('loaded');
});

test('throttles also after a failed load', async () => {
  const throttle = new RequestThrottle(3000);
  // The caller gets the failure itself, but the throttle time counts all the same, so the next
  // call is dropped and yields undefined.
  await expect(throttle.runThrottled(() => Promise.reject(failure))).rejects.toBe(failure);
  expect(await throttle.runThrottled(async () => 'loaded')).toBeUndefined();
});

test('expires a stored value after its lifetime and keeps its local time', () => {
  // Built from local parts, so the expected text below is the same in whatever time zone the test
  // runs.
  const bornTime = new Date(2026, 0, 2, 3, 4, 5);
  const value = newExpiringData({ 1: 'a' }, 3_600_000, bornTime);
  // The lifetime is exclusive: at 3,599,999 ms the value is still good, at 3,600,000 ms it is
  // expired. An age of -1 ms counts as expired too.
  expect(isExpiringDataExpired(value, new Date(bornTime.getTime() + 3_599_999))).toBe(false);
  expect(isExpiringDataExpired(value, new Date(bornTime.getTime() + 3_600_000))).toBe(true);
  expect(isExpiringDataExpired(value, new Date(bornTime.getTime() - 1))).toBe(true);

  const json = expiringValueToJson(value);
  expect(json).toEqual({
    bornTime: '2026-01-02T03:04:05.000',
    data: { 1: 'a' },
    lifetime: 3_600_000,
  });
  // Goes through real JSON text. A date and time without a zone is parsed as local time, which
  // gives back the same moment.
  expect(parseCacheEntry(JSON.parse(JSON.stringify(json)))).toEqual(value);
  expect(() => parseCacheEntry({ bornTime: 'soon', lifetime: 1 })).toThrow();
});

const cached = newSuccessViewState('cached');
const fresh = newSuccessViewState('fresh');
const offline = newFailedViewState<string>({ code: '86502', message: 'offline' });
const empty = newEmptyViewState<string>();

// The columns are the policy, the stored state, the fetched state, the expected answer and the
// number of writes. A failed fetch is also handed to the writer, so `networkFirst` with `offline`
// answers from the cache and still counts 1 write.
test.each<[CachePolicy, ViewState<string>, ViewState<string>, ViewState<string>, number]>([
  ['networkOnly', cached, fresh, fresh, 0],
  ['cacheFirst', cached, fresh, cached, 1],
  ['cacheFirst', empty, fresh, fresh, 1],
  ['networkFirst', cached, fresh, fresh, 1],
  ['networkFirst', cached, offline, cached, 1],
  ['networkFirst', empty, offline, offline, 1],
  ['cacheOnlyOrSync', cached, fresh, cached, 0],
  ['cacheOnlyOrSync', empty, fresh, fresh, 1],
])('%s with %o stored and %o fetched', async (policy, inCache, fetched, answer, writes) => {
  const writer = vi.fn(async () => {});
  const request = { policy, fetcher: async () => fetched, reader: async () => inCache, writer };
  expect(await runCachedRequest(request)).toEqual(answer);
  // `cacheFirst` answers before its background refresh is done. This lets the refresh reach the
  // writer before the writes are counted.
  await vi.advanceTimersByTimeAsync(0);
  expect(writer).toHaveBeenCalledTimes(writes);
});

test('yields the cached answer, then that of the network', async () => {
  const states: ViewState<string>[] = [];
  for await (const state of streamCachedRequest({
    policy: 'cacheNetworkStream',
    fetcher: async () => offline,
    reader: async () => cached,
    writer: async () => {},
  })) {
    states.push(state);
  }
  // The failure of the network is yielded as well, not swallowed because a cached answer came
  // first.
  expect(states).toEqual([cached, offline]);
});
