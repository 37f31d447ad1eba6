/*
 * Fixes how distances, durations and paces are rounded and what appears instead of impossible
 * values. The last table covers the poster's figures while the workout is only partly drawn.
 */
import { create } from '@bufbuild/protobuf';
import { expect, it } from 'vitest';
import { ActivitySummarySchema } from '#/proto/gen/together_pb';
import { formatDistance, formatPace, formatWorkoutDuration, listFigures } from './workoutTexts';

it.each([
  [0, '0'],
  [5270, '5.27'],
  [12_004.6, '12.00'],
  [Number.NaN, '--'],
  [-3, '--'],
])('%d metres are %s kilometres', (meters, text) => {
  expect(formatDistance(meters)).toBe(text);
});

it.each([
  [0, '0:00:00'],
  [1507, '0:25:07'],
  [3725, '1:02:05'],
  [-5, '--'],
  [Number.POSITIVE_INFINITY, '--'],
])('%d seconds are %s', (seconds, text) => {
  expect(formatWorkoutDuration(seconds)).toBe(text);
});

// Rounding comes before the split into minutes: 359.7 seconds become 6'00'', not 5'60''. One metre
// in a minute would be 1000 minutes per kilometre and is capped at 999.
it.each([
  [5000, 1500, "5'00''"],
  [1000, 307, "5'07''"],
  [1000, 359.7, "6'00''"],
  [5000, 1798, "6'00''"],
  [3000, 0, `00'00"`],
  [1, 60, "999'00''"],
  [0, 60, `00'00"`],
  [Number.NaN, 60, '--'],
  [1000, -60, '--'],
])('%d metres in %d seconds are a pace of %s', (meters, seconds, text) => {
  expect(formatPace(meters, seconds)).toBe(text);
});

// At half the share, 650.5 steps round up to 651, while 153.5 seconds and 1499 kilojoules are cut
// to 2:33 and 1. The pace belongs to the whole workout.
it.each([
  [{}, 1, [`00'00"`, '00:00:00', '0']],
  [{ totalDistanceMeters: 1000 }, 1, ["5'07''", '00:05:07', '0']],
  [{ totalStepCount: 1301, totalWorkKilojoules: 2998 }, 1, ['1301', '00:05:07', '2']],
  [{ totalStepCount: 1301, totalWorkKilojoules: 2998 }, 0.5, ['651', '00:02:33', '1']],
  [
    { totalDistanceMeters: Number.NaN, totalWorkKilojoules: Number.NaN },
    1,
    ['--', '00:05:07', '--'],
  ],
])('%j leaves the figures of a share of %d', (summary, share, values) => {
  // An empty summary also gets no duration, which covers the zero case.
  const duration = { seconds: Object.keys(summary).length > 0 ? 307n : 0n };
  const figures = listFigures(create(ActivitySummarySchema, { ...summary, duration }), share);
  expect(figures.map(({ value }) => value)).toEqual(values);
});
