/*
 * Checks Chinese numerals, mainly where zeros are merged or dropped, and the padding of numbers.
 */
import { expect, test } from 'vitest';
import { padTwoDigits, toChineseNumeral } from './numbers';

// Only a leading 一十 is shortened: 11 is 十一, but 110 stays 一百一十.
test.each([
  [0, '零'],
  [1, '一'],
  [10, '十'],
  [11, '十一'],
  [20, '二十'],
  [101, '一百零一'],
  [110, '一百一十'],
  [1001, '一千零一'],
  [1010, '一千零一十'],
  [10001, '一萬零一'],
  [12345, '一萬二千三百四十五'],
  [100000, '十萬'],
  [110000, '十一萬'],
  [100000000, '一億'],
  [100000001, '一億零一'],
  [100010000, '一億零一萬'],
  [1000000000001, '一兆零一'],
  [-5, '負五'],
  [Number.POSITIVE_INFINITY, '--'],
])('writes %i as %s', (value, numeral) => {
  expect(toChineseNumeral(value)).toBe(numeral);
});

test('pads a number to two digits', () => {
  expect([7, 12, 123, Number.NaN].map(padTwoDigits)).toEqual(['07', '12', '123', '--']);
});
