import { expect, test, vi } from 'vitest';
import { loadSummaryInterval } from './summaryInterval';

const told = vi.hoisted(() => ({ seconds: undefined as bigint | undefined }));
vi.mock('#/together/pet/shared/togetherConfig', () => ({
  loadTogetherConfig: async () => ({ activitySummaryUpdateInterval: told }),
}));

test('a team hears of workouts each minute, or as often as the backend has said last', async () => {
  const intervals = [];
  for (const seconds of [undefined, 0n, 30n, 0n]) {
    told.seconds = seconds;
    intervals.push(await loadSummaryInterval());
  }
  expect(intervals).toEqual([60, 60, 30, 30]);
});
