/*
 * Tests the cleaning of recorded tracks on simulated walks. The main measure is the largest
 * distance between the points and the drawn line: it shows whether removing, smoothing and
 * thinning have together moved the line too far from the readings.
 */
import { expect, test } from 'vitest';
import { distanceKm, findNearestOnLine } from '#/platform/location/distance';
import type { Coordinates } from '#/platform/location/geoPoint';
import { drawLegs } from '../../../../sandbox/walker/madeWalk.ts';
import { testWalks } from '../../../../sandbox/walker/testWalks.ts';
import { prepareTrack, removeNoise, smoothTrack, thinTrack } from './prepareTrack';

function measureGap(points: readonly Coordinates[], line: readonly Coordinates[]): number {
  const gaps = points.map((point) => {
    const nearest = findNearestOnLine(point, line);
    // Without a nearest point the gap is infinite, so the comparison fails instead of passing
    // unnoticed.
    return nearest ? 1000 * distanceKm(point, nearest) : Number.POSITIVE_INFINITY;
  });
  return Math.max(...gaps);
}

test.each([
  ['straight', 8],
  ['bends', 8],
  ['drift', 8],
  ['bench', 8],
  ['tunnel', 8],
  ['run', 15],
  ['ride', 15],
] as const)('%s: the drawn line keeps within %d m of what the phone has told', (name, metres) => {
  // Fewer readings leave longer steps between points, so each walk is tried at three intervals.
  for (const everySeconds of [1, 2, 5]) {
    const readings = testWalks[name].readings(everySeconds);
    expect(measureGap(readings, prepareTrack(readings))).toBeLessThan(metres);
  }
});

const toPoints = (line: readonly (readonly [number, number])[]): Coordinates[] =>
  line.map(([longitude, latitude]) => ({ longitude, latitude }));

test('removes a single outlier, but keeps a curve', () => {
  const straight = toPoints(drawLegs([120, 30], Array(8).fill([90, 5])));
  const [aside] = toPoints(drawLegs([120.0002, 30], [[0, 40]])).slice(1);
  // The outlier also raises the offsets of its two neighbours. They have to stay, because
  // removeNoise removes a point only if its offset is larger than those on both sides.
  const withError = straight.with(4, aside as Coordinates);
  expect(removeNoise(withError)).toEqual(straight.toSpliced(4, 1));

  const circle = Array.from({ length: 36 }, (_, turn) => [turn * 10, 12] as const);
  const bend = toPoints(drawLegs([120, 30], circle));
  expect(measureGap(bend, removeNoise(bend))).toBeLessThan(5);
});

test('removed points lie within the tolerance of the thinned line', () => {
  const points = smoothTrack(testWalks.drift.readings());
  const line = thinTrack(points, 0.5);
  expect(measureGap(points, line)).toBeLessThan(0.5);
  // toBe compares the objects themselves: thinTrack picks from the given points and makes no new
  // ones.
  expect(line.at(-1)).toBe(points.at(-1));
  expect(line.length).toBeLessThan(points.length / 2);
});

// The first and last points are always kept, and an empty track has to pass through all three
// steps.
test.each([0, 1, 2])('%d points stay as many', (count) => {
  const points = testWalks.straight.readings(60).slice(0, count);
  expect(prepareTrack(points)).toHaveLength(count);
});
