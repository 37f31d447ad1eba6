/*
 * Checks that spots near a shore are the same when listed from there or from further away, and
 * that none is in water.
 */
import { expect, test } from 'vitest';
import { metresBetween, type Position } from './ground.ts';
import { listSpotsNear } from './spots.ts';
import { findWater } from './water.ts';

test('people who are close to each other find the same spots, all of them on land', () => {
  const shore: Position = [120.16, 30.25];
  const spots = listSpotsNear(shore, 1000);
  const seenFromAfar = listSpotsNear([120.18, 30.26], 4000)
    .filter(({ at }) => metresBetween(shore, at) <= 1000)
    .map(({ id }) => id);
  // Without this, two empty lists would pass the checks below.
  expect(spots.length).toBeGreaterThan(10);
  expect(spots.map(({ id }) => id).sort()).toEqual(seenFromAfar.sort());
  expect(spots.some(({ at }) => findWater(at))).toBe(false);
});
