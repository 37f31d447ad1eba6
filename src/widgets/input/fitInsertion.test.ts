/*
 * Tests cutting and deleting around the caret. Carets count UTF-16 units, as in a field, while
 * lengths count characters or code points: the family emoji is 8 units, 5 code points and one
 * character.
 */
import { expect, it } from 'vitest';
import { countCodePoints, findDeletion, fitInsertion } from './fitInsertion';

it.each([
  ['keeps a text that fits', '山高水长', 4, 4, '山高水长', 4],
  ['cuts text typed at the end', '山高水长啊', 5, 4, '山高水长', 4],
  ['cuts text inserted in the middle', '山一二高水长', 3, 5, '山一高水长', 2],
  ['counts an emoji as one', '👨‍👩‍👧👍🏽', 11, 2, '👨‍👩‍👧👍🏽', 11],
  ['never cuts an emoji apart', 'a👨‍👩‍👧', 9, 1, 'a', 1],
])('%s', (_, text, caret, maxLength, fitted, fittedCaret) => {
  expect(fitInsertion(text, caret, maxLength)).toEqual({ text: fitted, caret: fittedCaret });
});

it('can count code points, and still keeps characters whole', () => {
  // 500 thumbs are 1000 units but 500 code points, so nothing is cut.
  expect(fitInsertion('👍'.repeat(500), 1000, 500, countCodePoints).caret).toBe(1000);
  const family = '👨‍👩‍👧';
  // Seven code points are two too many, but the family goes as a whole, which leaves two instead
  // of five.
  expect(fitInsertion(`好${family}的`, 9, 5, countCodePoints)).toEqual({ text: '好的', caret: 1 });
});

it.each([
  ['nothing at the start', '山', 0, 0, '山'],
  ['the selection', '山高水长', 1, 3, '山长'],
  ['one character in the middle', '山高水长', 2, 2, '山水长'],
  ['a family emoji as one', 'a👨‍👩‍👧b', 9, 9, 'ab'],
  ['one of two flags', '🇨🇳🇫🇷', 8, 8, '🇨🇳'],
  ['an emoji with its skin tone', '好👍🏽', 5, 5, '好'],
])('deletes %s', (_, text, start, end, rest) => {
  const [from, to] = findDeletion(text, start, end);
  expect(text.slice(0, from) + text.slice(to)).toBe(rest);
});
