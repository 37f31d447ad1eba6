/*
 * Pins the limits: metres are rounded down, and exactly 1000 stays in metres.
 */
import { expect, test } from 'vitest';
import { describeNearness } from './describeNearness';

test.each([
  [999.6, '999m'],
  [1000, '1000m'],
  [1234, '1.2km'],
  [Number.NaN, '--'],
])('%d metres', (metres, text) => {
  expect(describeNearness(metres)).toBe(text);
});
