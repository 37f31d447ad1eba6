/*
 * Checks the computed weather against rough expectations: monthly averages by season, latitude and
 * height, the course of one day, and the hours of the sun. Positions have the longitude first.
 */
import { expect, test } from 'vitest';
import type { Position } from '../map/ground.ts';
import { days, hours } from './time.ts';
import { findDayWeather, findDegrees, findSunTimes } from './weather.ts';

const lake: Position = [120.16, 30.26];
const longwang: Position = [119.4, 30.37];
const beijing: Position = [116.4, 39.9];
/**
 * 4:00 UTC is noon in China.
 */
const noonOf = (month: number, day = 15) => Date.UTC(2026, month - 1, day, 4);

/** Of a whole month, since no single day says much. */
function measureMonth(at: Position, month: number): number {
  // Every month has 28 days. Each gives a lowest and a highest temperature, so the sum is divided
  // by 56.
  const weathers = Array.from({ length: 28 }, (_, day) =>
    findDayWeather(at, noonOf(month, day + 1)),
  );
  return weathers.reduce((sum, { lowest, highest }) => sum + lowest + highest, 0) / 56;
}

test.each([
  ['winter at the lake', lake, 1, 1, 8],
  ['spring at the lake', lake, 4, 13, 20],
  ['summer at the lake', lake, 7, 26, 32],
  ['summer on the mountain', longwang, 7, 16, 24],
  ['winter in the north', beijing, 1, -8, 0],
  ['summer in the north', beijing, 7, 24, 30],
])('%s is as it should be', (_, at, month, from, to) => {
  const degrees = measureMonth(at, month);
  expect(degrees).toBeGreaterThan(from);
  expect(degrees).toBeLessThan(to);
});

test('the afternoon is warmer than the night, and all of a day belongs to one forecast', () => {
  const noon = noonOf(5);
  const weather = findDayWeather(lake, noon);
  // 23:00 still belongs to the same day in China.
  expect(findDayWeather(lake, noon + hours(11))).toEqual(weather);
  // 14:00 gives exactly the highest temperature, and 2:00, twelve hours away from it, the lowest.
  expect(findDegrees(weather, noon + hours(2))).toBe(weather.highest);
  expect(findDegrees(weather, noon - hours(10))).toBe(weather.lowest);
});

test.each([
  [6, '04:5', '19:0'],
  [12, '06:5', '17:0'],
])('in month %i the sun keeps its hours', (month, sunrise, sunset) => {
  // Six days after the 15th is the 21st, close to the solstice. The prefix "04:5" accepts 04:50 to
  // 04:59.
  const times = findSunTimes(lake, noonOf(month) + days(6));
  expect(times.sunrise.startsWith(sunrise)).toBe(true);
  expect(times.sunset.startsWith(sunset)).toBe(true);
});
