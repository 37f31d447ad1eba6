/*
 * Checks the marks for single days and the weekly caching. The backend client is a mock, and
 * fake-indexeddb supplies the IndexedDB globals, so its import comes first.
 */
import 'fake-indexeddb/auto';
import { create } from '@bufbuild/protobuf';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { appKeyValueCache } from '#/data/stores/keyValueCache';
import { ChinaHolidaysConfigSchema, GetConfigResponseSchema } from '#/proto/gen/peltra/config_pb';
import { loadHolidays, markHoliday } from './holidays';

/**
 * Vitest moves vi.mock above the imports, so the function its factory uses must be hoisted too.
 */
const callGetConfig = vi.hoisted(() => vi.fn());
vi.mock('#/data/clients', () => ({ peltraClient: () => ({ callGetConfig }) }));

/**
 * Both October 10 and 12 are working days in this list, but only the 10th is a Saturday, so only
 * it gets '班'.
 */
const { holidays } = create(ChinaHolidaysConfigSchema, {
  holidays: [
    { date: { year: 2026, month: 10, day: 1 }, name: '国庆节', isOffDay: true },
    { date: { year: 2026, month: 10, day: 10 }, name: '国庆节', isOffDay: false },
    { date: { year: 2026, month: 10, day: 12 }, name: '国庆节', isOffDay: false },
  ],
});

beforeEach(() => {
  // Only Date is faked. Real timers keep waitFor and other asynchronous work running.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-09-01') });
});
afterEach(() => {
  vi.useRealTimers();
});

it.each([
  ['2026-10-01', '休'],
  ['2026-10-10', '班'],
  ['2026-10-12', undefined],
  ['2026-10-02', undefined],
  ['2025-10-01', undefined],
])('marks %s with %s', (day, mark) => {
  expect(markHoliday(new Date(`${day}T00:00`), holidays)).toBe(mark);
});

it('loads the holidays once a week and works without them', async () => {
  await appKeyValueCache.openKeyValueBox('holidays');
  callGetConfig.mockRejectedValueOnce(new Error('unreachable'));
  expect(await loadHolidays()).toEqual([]);

  const choice = { case: 'chinaHolidays' as const, value: { holidays } };
  callGetConfig.mockResolvedValue(create(GetConfigResponseSchema, { choice }));
  expect(await loadHolidays()).toHaveLength(3);
  // loadHolidays returns before its write is finished, so wait for the entry. The number is seven
  // days in milliseconds.
  await vi.waitFor(async () => {
    expect(await appKeyValueCache.readKeyValueString('holidays')).toContain('604800000');
  });
  vi.setSystemTime(new Date('2026-09-07T23:00'));
  expect(await loadHolidays()).toHaveLength(3);
  // One failed and one successful call: the failure wasn't cached, and the third load was answered
  // from the cache.
  expect(callGetConfig).toHaveBeenCalledTimes(2);
  vi.setSystemTime(new Date('2026-09-08T12:00'));
  await loadHolidays();
  expect(callGetConfig).toHaveBeenCalledTimes(3);
});
