/*
 * Checks the seconds shown and the wait until they change at the same moments, since a countdown
 * needs both to agree.
 */
import { expect, it } from 'vitest';
import { countSecondsLeft, msToNextSecond } from './secondsLeft';

const deadline = new Date('2026-12-25T14:05:00+08:00');

// With 4300 ms left, 4.3 rounds up to 5 and the remainder is 300. At 0 the remainder is 0, so a
// full second is returned instead.
it.each([
  ['a day', 86_400_000, 86_400, 1000],
  ['a second that has begun', 4300, 5, 300],
  ['the last moment', 1, 1, 1],
  ['the deadline itself', 0, 0, 1000],
])('counts whole seconds down: %s', (_, left, seconds, rest) => {
  const now = deadline.getTime() - left;
  expect(countSecondsLeft(deadline, now)).toBe(seconds);
  expect(msToNextSecond(deadline, now)).toBe(rest);
});

it('stays at 0 afterwards, and is undefined without a deadline', () => {
  expect(countSecondsLeft(deadline, deadline.getTime() + 5000)).toBe(0);
  expect(countSecondsLeft(undefined, 0)).toBeUndefined();
  expect(countSecondsLeft(new Date('soon'), 0)).toBeUndefined();
});
