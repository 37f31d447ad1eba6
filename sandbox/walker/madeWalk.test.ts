/*
 * Checks that simulated walks have the length, rests, errors and gaps that their plans ask for,
 * since other tests can rely on these walks as known truth.
 */
import { expect, test } from 'vitest';
import { distanceKm } from '#/platform/location/distance';
import type { PhoneReading } from './madeWalk.ts';
import { testWalks } from './testWalks.ts';

/**
 * In metres. The first reading is compared with itself and adds 0.
 */
const lengthOf = (readings: readonly PhoneReading[]) =>
  readings.reduce((sum, at, index) => sum + 1000 * distanceKm(readings[index - 1] ?? at, at), 0);

test.each(['straight', 'bends', 'tunnel', 'ride'] as const)('%s: as long as it says', (name) => {
  const walk = testWalks[name];
  // Within half a per cent. The tunnel passes too, because its line is straight across the gap.
  expect(lengthOf(walk.readings(1)) / walk.metres).toBeCloseTo(1, 2);
});

test('jumping positions make a line through all of them several times too long', () => {
  const { street } = testWalks;
  expect(lengthOf(street.readings(1)) / street.metres).toBeGreaterThan(5);
});

test('a rest has no steps, and no more drift than planned', () => {
  const { readAt, seconds, metres } = testWalks.bench;
  expect(seconds).toBeCloseTo(metres / 1.3 + 3600);
  // The rest lasts from 1500 / 1.3 ≈ 1154 s to 4754 s, so both times are in it, and 4800 is after
  // it.
  const [sitting, rising] = [readAt(1200), readAt(4700)] as [PhoneReading, PhoneReading];
  expect([sitting.speed, rising.speed]).toEqual([0, 0]);
  expect(rising.steps).toBe(sitting.steps);
  // Each position is at most 3 m off, so two are at most 6 m apart.
  expect(distanceKm(sitting, rising)).toBeLessThan(0.006);
  expect(readAt(4800)?.speed).toBe(1.3);
});

test('a tunnel has no positions from one end to the other', () => {
  const readings = testWalks.tunnel.readings();
  const gaps = readings.map((at, index) => distanceKm(readings[index - 1] ?? at, at));
  expect(Math.max(...gaps)).toBeCloseTo(0.6, 1);
});
