/*
 * Tests cutWay on a plane with round lengths, so that each cut can be worked out by hand.
 */
import { expect, test } from 'vitest';
import { cutWay } from './cutWay';

const toStretch = (...places: [number, number][]) => places.map(([x, y]) => ({ x, y }));

/** Two sections: 10 to the right and 10 down; after a pause, 20 to the right. */
const way = [toStretch([0, 0], [10, 0], [10, 10]), toStretch([50, 10], [70, 10])];

// The track is 40 long, 20 in each section. A share of 0.375 is 15: 10 to the corner and 5 down.
// 0.75 is 30, which ends 10 into the second section.
test.each([
  ['nothing yet', 0, [toStretch([0, 0], [0, 0])]],
  ['between two points', 0.125, [toStretch([0, 0], [5, 0])]],
  ['around the corner', 0.375, [toStretch([0, 0], [10, 0], [10, 5])]],
  ['after the pause, which has no length', 0.75, [way[0], toStretch([50, 10], [60, 10])]],
  ['all of it', 1, way],
])('%s', (_, share, beginning) => {
  expect(cutWay(way, share)).toEqual(beginning);
});

test('returns the whole track if it has no length', () => {
  const still = [toStretch([3, 3], [3, 3])];
  expect(cutWay(still, 0.5)).toEqual(still);
});
