/*
 * Tests the small pure functions of the workout screen with tables of input and expected result:
 * figures, speed, signal, rotation, sky and the text for a gap. Most rows sit at a limit, where a
 * changed comparison or rounding would show first.
 */
import { describe, expect, it, test } from 'vitest';
import { Phenomenon } from '#/proto/gen/weather_pb';
import { speedLabel } from '../shared/workoutTexts';
import { findWeatherLook } from './findWeatherLook';
import { findGpsSignalLevel } from './gpsSignal';
import { turnShortestWay } from './turnShortestWay';
import { describeGap, describeWorkout } from './workoutFigures';

const nothing = { totalDistanceMeter: 0, totalStepCount: 0, duration: 0, activeCalories: 0 };
const describeFigures = (change: Partial<typeof nothing>) =>
  describeWorkout({ ...nothing, ...change }).map(({ value, label }) => value + label);

describe('the figures of a running workout', () => {
  // Metres are used above 0 and below 100. 0 and NaN fail that check and are shown in kilometres.
  it.each([
    [0, '0.00公里'],
    [99.99, '99.99米'],
    [100, '0.10公里'],
    [12_345.6, '12.35公里'],
    [Number.NaN, '--公里'],
  ])('%d metres are %s', (totalDistanceMeter, text) => {
    expect(describeFigures({ totalDistanceMeter })[0]).toBe(text);
  });

  it('tell steps, time and energy', () => {
    // The duration is in milliseconds: 3,725,900 becomes 3725 whole seconds, which is 1 hour, 2
    // minutes and 5 seconds.
    const figures = describeFigures({
      totalStepCount: 1250.4,
      duration: 3_725_900,
      activeCalories: 1499,
    });
    expect(figures.slice(1)).toEqual(['1250步数', '01:02:05用时', '1千卡']);
  });
});

// Metres per second times 3.6: 0.25 gives 0.90, and 3 gives 10.8, shown as 11.
test.each([
  [0, '0km/h'],
  [0.25, '0.90km/h'],
  [3, '11km/h'],
  [Number.NaN, '--'],
])('%d m/s are %s', (speed, text) => expect(speedLabel(speed)).toBe(text));

test.each([
  [-1, 'unknow'],
  [14.9, 'strong'],
  [15, 'normal'],
  [20, 'weak'],
  [30, 'weak'],
])('an accuracy of %d m is a %s signal', (accuracy, level) => {
  expect(findGpsSignalLevel(accuracy)).toBe(level);
});

// The result may leave 0° to 360°. From 725° to 0° the shortest way is 5° back, so it ends at
// 720°.
test.each([
  [0, 350, -10],
  [-10, 10, 10],
  [725, 0, 720],
  [90, 180, 180],
])('from %d° to %d° it turns to %d°', (angle, heading, next) => {
  expect(turnShortestWay(angle, heading)).toBe(next);
});

test.each([
  [Phenomenon.CLOUDY, 7, 'night_cloudy'],
  [Phenomenon.CLOUDY, 8, 'cloudy'],
  [Phenomenon.CLOUDY, 18, 'cloudy'],
  [Phenomenon.CLOUDY, 19, 'night_cloudy'],
  [Phenomenon.HEAVY_RAIN, 12, 'heavy_rain'],
  [Phenomenon.HEAVY_RAIN, 22, 'night_sunny'],
  [Phenomenon.LIGHT_SNOW, 12, 'sunny'],
])('weather %d at %d o’clock looks %s', (phenomenon, hour, look) => {
  expect(findWeatherLook(phenomenon, hour)).toBe(look);
});

// Rounding can lead to the next unit: 59.6 seconds become 1 minute, and 3590 seconds become 60
// minutes, so 1 hour.
it.each([
  [59, '59 秒'],
  [59.6, '1 分钟'],
  [420, '7 分钟'],
  [3590, '1 小时'],
  [90_000, '25 小时'],
])('says that %d seconds are missing as %s', (seconds, length) => {
  const from = new Date(2026, 4, 1, 8, 5);
  const until = new Date(from.getTime() + seconds * 1000);
  expect(describeGap({ from, until, isCounted: true })).toContain(
    `08:05 起有 ${length}页面不在前台，这段路按直线计算`,
  );
});
