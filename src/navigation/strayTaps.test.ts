import { expect, it } from 'vitest';
import { isMeantForFirst, type SecondTap } from './strayTaps';

const atOnce: SecondTap = {
  pauseMs: 200,
  distancePx: 10,
  count: 1,
  isByMouse: false,
  isSurprise: false,
};

it.each<[string, Partial<SecondTap>, boolean]>([
  ['at once', {}, true],
  ['at once, at another place', { distancePx: 60 }, false],
  ['when people have seen the new control', { pauseMs: 400 }, false],
  ['before people have read a question', { pauseMs: 700, isSurprise: true }, true],
  ['after they have read it', { pauseMs: 900, isSurprise: true }, false],
  ['of a mouse', { isByMouse: true }, false],
  ['of a mouse, as a slow double click', { isByMouse: true, count: 2, pauseMs: 500 }, true],
])('tells whether a second tap %s was meant for the first control', (_, change, isStray) => {
  expect(isMeantForFirst({ ...atOnce, ...change })).toBe(isStray);
});
