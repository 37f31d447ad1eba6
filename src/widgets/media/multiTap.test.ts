import { expect, it } from 'vitest';
import { isLastTapOfSeries } from './multiTap';

const tap = (...times: number[]) => times.map(isLastTapOfSeries);

it('takes the sixth tap within a second and a half of the first', () => {
  const first = 1_000_000;
  expect(tap(...[0, 300, 600, 900, 1200, 1500].map((time) => first + time)).at(-1)).toBe(true);

  const slow = first + 10_000;
  const tooLate = tap(...[0, 300, 600, 900, 1200, 1501].map((time) => slow + time));
  expect(tooLate).not.toContain(true);
  // The late tap has begun the next series.
  expect(tap(...[1, 2, 3, 4, 5].map((time) => slow + 1501 + time)).at(-1)).toBe(true);
});
