import { expect, it } from 'vitest';
import { isMeantForFirst, type SecondTap } from './strayTaps';

const onNextRow: SecondTap = {
  firstControl: 'gone',
  pauseMs: 700,
  distancePx: 10,
  count: 1,
  isByMouse: false,
  isBackAgain: false,
  isOnQuestion: false,
};

it.each<[string, Partial<SecondTap>, boolean]>([
  ['on the next row', {}, true],
  ['on the next row, after a while', { pauseMs: 900 }, false],
  ['on another row', { distancePx: 60 }, false],
  ['on the same button', { firstControl: 'present', pauseMs: 100, count: 2 }, false],
  ['on a new page, at once', { firstControl: 'covered', pauseMs: 100, count: 2 }, true],
  ['on a new page, at once on an iPhone', { firstControl: 'covered', pauseMs: 200 }, true],
  ['on a new page, when it is there', { firstControl: 'covered' }, false],
  ['on a question about the first', { firstControl: 'covered', isOnQuestion: true }, true],
  ['on the back button of the page beneath', { isBackAgain: true }, false],
  ['of a mouse', { isByMouse: true }, false],
  ['of a mouse, as a double click', { isByMouse: true, count: 2 }, true],
])('tells whether a second tap %s was meant for the first button', (_, change, isStray) => {
  expect(isMeantForFirst({ ...onNextRow, ...change })).toBe(isStray);
});
