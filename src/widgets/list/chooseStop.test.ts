/*
 * Checks the resting stop for a position, speed and distance. 400 / 375 is about 1.07: slow, it
 * rounds to 375; a flick goes up to 750.
 */
import { expect, it } from 'vitest';
import { chooseStop } from './chooseStop';

it.each([
  ['less than half way', 39, 0, 80, 0],
  ['more than half way', 41, 0, 80, 80],
  ['a flick onwards', 10, 0.8, 80, 80],
  ['a flick back', 70, -0.8, 80, 0],
  ['slow, near the second page', 400, 0.2, 375, 375],
  ['a flick between the second page and the third', 400, 0.8, 375, 750],
  ['a flick against the end', 750, 0.8, 375, 750],
])('brings a drag to rest: %s', (_, position, speed, distance, stop) => {
  expect(chooseStop(position, speed, distance)).toBe(stop);
});
