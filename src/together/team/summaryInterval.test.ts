/*
 * Checks that an interval without a positive value leaves the earlier one in force.
 */
import { expect, test, vi } from 'vitest';
import { loadSummaryInterval } from './summaryInterval';

const told = vi.hoisted(() => ({ seconds: undefined as bigint | undefined }));
vi.mock('#/together/pet/shared/togetherConfig', () => ({
  loadTogetherConfig: async () => ({ activitySummaryUpdateInterval: told }),
}));

test('returns 60 seconds, or the last interval that the backend has sent', async () => {
  const intervals = [];
  // The order matters, because the module keeps its interval between calls: the last 0n yields 30,
  // not 60.
  for (const seconds of [undefined, 0n, 30n, 0n]) {
    told.seconds = seconds;
    intervals.push(await loadSummaryInterval());
  }
  expect(intervals).toEqual([60, 60, 30, 30]);
});
