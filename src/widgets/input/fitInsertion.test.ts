import { expect, it } from 'vitest';
import { fitInsertion } from './fitInsertion';

it.each([
  ['leaves what fits', '山高水长', 4, 4, '山高水长', 4],
  ['cuts what was typed at the end', '山高水长啊', 5, 4, '山高水长', 4],
  ['cuts what was put into the middle', '山一二高水长', 3, 5, '山一高水长', 2],
  ['counts an emoji as one', '👨‍👩‍👧👍🏽', 11, 2, '👨‍👩‍👧👍🏽', 11],
  ['never cuts an emoji apart', 'a👨‍👩‍👧', 9, 1, 'a', 1],
])('%s', (_, text, caret, maxLength, fitted, fittedCaret) => {
  expect(fitInsertion(text, caret, maxLength)).toEqual({ text: fitted, caret: fittedCaret });
});
