/*
 * Checks the remaining wait before, at and after the end of a five-second pause.
 */
import { expect, it } from 'vitest';
import { waitBeforeRefresh } from './pageHooks';

it.each([
  ['right after the last one', 0, 5000],
  ['a little later', 3000, 2000],
  ['when the pause is over', 5000, 0],
  ['hours later', 10_000_000, 0],
  ['after the clock was set back', -3_600_000, 0],
])('lets a refresh wait %s', (_, passed, wait) => {
  const lastAt = 1_800_000_000_000;
  // With the clock an hour back, the subtraction alone would give 3,605,000 ms.
  expect(waitBeforeRefresh(lastAt, lastAt + passed, 5000)).toBe(wait);
});
