/*
 * Checks the size format at its unit borders and the splitting of log text into lines.
 */
import { expect, it } from 'vitest';
import { formatFileSize, splitIntoLines } from './fileTexts';

it.each([
  [0, '0.00 B'],
  [1023, '1023.00 B'],
  [1536, '1.50 KB'],
  [1024 ** 2, '1.00 MB'],
  [1024 ** 3, '1.00 GB'],
  [1024 ** 5, '1024.00 TB'],
  [Number.NaN, '--'],
])('writes %d bytes as %s', (bytes, text) => {
  expect(formatFileSize(bytes)).toBe(text);
});

// An empty text has no lines, a final line break adds none, and a blank line in between is kept.
it.each([
  ['', []],
  ['one\n', ['one']],
  ['one\r\n\ntwo\rthree', ['three', 'two', '', 'one']],
])('reads %j from its end', (text, lines) => {
  expect(splitIntoLines(text)).toEqual(lines);
});
