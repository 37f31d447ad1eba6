/*
 * Checks that the repeated b and c are dropped before lines are filled, leaving five items.
 */
import { expect, it } from 'vitest';
import { arrangeInLines } from './arrangeInLines';

it.each([
  [1, [['a'], ['b'], ['c'], ['d'], ['e']]],
  [
    3,
    [
      ['a', 'b', 'c'],
      ['d', 'e'],
    ],
  ],
])('shows every item once in %i columns', (columns, lines) => {
  expect(arrangeInLines([...'abcbcde'], (item) => item, columns)).toEqual(lines);
});
