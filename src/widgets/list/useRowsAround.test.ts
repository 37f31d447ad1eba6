/*
 * Calls addRow once per case with plain spans, so no list or idle phone is needed, and compares
 * the resulting range.
 */
import { expect, it } from 'vitest';
import { addRow, type Span } from './useRowsAround';

const span = (first: number, last: number): Span => ({ first, last });

it.each([
  ['begins with those in view', span(0, -1), span(0, 3), span(0, 6), span(0, 4)],
  ['goes on below', span(4, 9), span(5, 8), span(3, 11), span(4, 10)],
  ['goes on above once all below are there', span(4, 9), span(5, 8), span(3, 9), span(3, 9)],
  ['drops what is far away', span(0, 9), span(5, 8), span(3, 9), span(3, 9)],
  ['begins anew after a jump', span(0, 9), span(50, 53), span(47, 56), span(50, 54)],
])('%s', (_, drawn, inView, wanted, next) => {
  expect(addRow(drawn, inView, wanted)).toEqual(next);
});

it('keeps the same span when nothing is left to draw, so that nobody draws it anew', () => {
  const drawn = span(3, 9);
  // The identity matters: useRowsAround stops on the same object, while an equal copy would
  // request another step after each render, without end.
  expect(addRow(drawn, span(5, 8), span(3, 9))).toBe(drawn);
});
