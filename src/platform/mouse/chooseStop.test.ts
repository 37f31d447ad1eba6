/*
 * Checks which stop chooseStop picks for slow releases and for flicks.
 */
import { expect, it } from 'vitest';
import { chooseStop } from './chooseStop';

const row = [0, 80];
const pages = [0, 375, 750];
const wheel = [0, 40, 80, 120, 160, 200];

// Columns: stops, position, speed, expected stop. On the wheel, 0.8 * 150 glides 120 points from
// 10 to 130, so 120 is nearest; without stops, 130 itself is the result.
it.each([
  ['less than half way', row, 39, 0, 0],
  ['more than half way', row, 41, 0, 80],
  ['a flick onwards', row, 10, 0.8, 80],
  ['a flick back', row, 70, -0.8, 0],
  ['slow, near the second page', pages, 400, 0.2, 375],
  ['a flick between the second page and the third', pages, 400, 0.8, 750],
  ['a flick against the end', pages, 750, 0.8, 750],
  ['a flick of a wheel', wheel, 10, 0.8, 120],
  ['a strip without stops', [], 10, 0.8, 130],
])('chooses where a drag snaps: %s', (_, stops, position, speed, stop) => {
  expect(chooseStop(stops, { position, speed, maxGlide: 180 })).toBe(stop);
});
