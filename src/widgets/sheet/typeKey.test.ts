/*
 * Types each string key by key, starting from an empty text, so a rejected key leaves the earlier
 * text standing.
 */
import { expect, it } from 'vitest';
import { typeKey } from './typeKey';

it.each([
  ['007', '007'],
  ['12.345', '12.34'],
  ['12..5', '12.5'],
  ['1.2.3', '1.23'],
  ['.5', '0.5'],
  ['0.05', '0.05'],
  ['99999999999999999999', '9999999999999'],
])('makes %s into %s', (keys, entered) => {
  expect([...keys].reduce(typeKey, '')).toBe(entered);
});
