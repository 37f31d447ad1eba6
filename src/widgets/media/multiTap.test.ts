/*
 * Checks the tap counter, whose state lives in its module, so each series here depends on the
 * calls before it.
 */
import { expect, it } from 'vitest';
import { isLastTapOfSeries } from './multiTap';

const tap = (...times: number[]) => times.map(isLastTapOfSeries);

it('accepts the sixth tap within 1.5 seconds of the first', () => {
  // Far above 1500, so the first tap opens a new series.
  const first = 1_000_000;
  expect(tap(...[0, 300, 600, 900, 1200, 1500].map((time) => first + time)).at(-1)).toBe(true);

  const slow = first + 10_000;
  const tooLate = tap(...[0, 300, 600, 900, 1200, 1501].map((time) => slow + time));
  expect(tooLate).not.toContain(true);
  // The late tap was the first one of a new series.
  expect(tap(...[1, 2, 3, 4, 5].map((time) => slow + 1501 + time)).at(-1)).toBe(true);
});
