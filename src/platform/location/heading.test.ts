/*
 * Checks how `parseHeading` turns an orientation reading into a compass heading: alpha grows
 * counterclockwise, so 90 becomes (360 - 90) % 360 = 270, and unusable readings give undefined.
 */
import { expect, it } from 'vitest';
import { parseHeading } from './heading';

// The modulo matters for north: alpha 0 gives 360 % 360 = 0, not 360.
it.each([
  ['a phone that turned left by 90°', { absolute: true, alpha: 90 }, 270],
  ['north', { absolute: true, alpha: 0 }, 0],
  ["Apple's own field", { absolute: false, alpha: 12, webkitCompassHeading: 45 }, 45],
  ['a relative reading', { absolute: false, alpha: 90 }, undefined],
  ['a device without compass', { absolute: true, alpha: null }, undefined],
])('reads the heading of %s', (_, reading, heading) => {
  expect(parseHeading(reading)).toBe(heading);
});
