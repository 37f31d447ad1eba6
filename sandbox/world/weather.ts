import { Phenomenon } from '#/proto/gen/weather_pb';
import { chanceAt, type Position } from '../map/ground.ts';
import { heightAt } from '../map/hills.ts';
import { chinaHour, chinaTime, days } from './time.ts';

/** Hangzhou from January on: usual lowest and highest temperature, and the share of rainy days. */
const months = [
  [1, 8, 0.35],
  [3, 10, 0.38],
  [7, 15, 0.45],
  [12, 21, 0.42],
  [17, 26, 0.42],
  [21, 29, 0.55],
  [25, 34, 0.38],
  [25, 33, 0.4],
  [20, 28, 0.35],
  [15, 23, 0.25],
  [9, 17, 0.28],
  [3, 11, 0.26],
] as const;

const homeLatitude = 30.25;
const coolingPerMetre = 0.006;

type Sky = readonly [phenomenon: Phenomenon, name: string];

const drySkies: readonly Sky[] = [
  [Phenomenon.CLEAR, '晴'],
  [Phenomenon.PARTLY_CLOUDY, '多云'],
  [Phenomenon.CLOUDY, '阴'],
];
const rains: readonly Sky[] = [
  [Phenomenon.LIGHT_RAIN, '小雨'],
  [Phenomenon.MODERATE_RAIN, '中雨'],
  [Phenomenon.HEAVY_RAIN, '大雨'],
];
const snow: Sky = [Phenomenon.LIGHT_SNOW, '小雪'];

export interface DayWeather {
  phenomenon: Phenomenon;
  sky: string;
  lowest: number;
  highest: number;
  /** From 0 to 11. */
  ultraviolet: number;
}

/** The weather of a day in China. It depends on the season, the place and its height, and is the same for everybody. */
export function findDayWeather(at: Position, time: number): DayWeather {
  const noon = chinaTime(time, '12:00');
  const day = Math.round(noon / days(1));
  // Nearby towns have the same weather.
  const region = Math.floor(at[0]) * 1000 + Math.floor(at[1]);
  const chance = (subject: number) => chanceAt(day, region, subject);

  const date = new Date(noon);
  // The figures are for the middle of each month. Interpolate between them.
  const since = date.getUTCMonth() + (date.getUTCDate() - 15) / 30.5;
  const [month, part] = [Math.floor(since), since - Math.floor(since)];
  const [from, to] = [month, month + 1].map((index) => months[(index + 12) % 12]);
  const usual = (figure: 0 | 1 | 2) =>
    (from?.[figure] ?? 0) * (1 - part) + (to?.[figure] ?? 0) * part;

  // In winter, the difference between north and south is larger.
  const perDegree = 0.5 + 0.4 * Math.cos(((since - 0.5) / 6) * Math.PI);
  const shift =
    6 * (chance(1) - 0.5) - perDegree * (at[1] - homeLatitude) - coolingPerMetre * heightAt(at);
  const isWet = chance(2) < usual(2);
  const lowest = Math.round(usual(0) + shift + (isWet ? 1 : 0));
  const highest = Math.round(usual(1) + shift - (isWet ? 3 : 0));
  const skies = isWet ? rains : drySkies;
  const rank = Math.floor(chance(3) ** 1.5 * skies.length);
  const [phenomenon, sky] = isWet && highest < 3 ? snow : (skies[rank] ?? snow);
  const ultraviolet = Math.round(Math.max(1, usual(1) / 3.2) * (isWet ? 0.3 : 1 - rank * 0.25));
  return { phenomenon, sky, lowest, highest, ultraviolet };
}

/** The warmest time is 14:00. */
export function findDegrees({ lowest, highest }: DayWeather, time: number): number {
  const share = 0.5 + 0.5 * Math.cos(((chinaHour(time) - 14) / 12) * Math.PI);
  return Math.round(lowest + (highest - lowest) * share);
}

export const describeUltraviolet = (index: number): string =>
  ['最弱', '弱', '中等', '强', '很强'][[3, 5, 7, 10].filter((limit) => index >= limit).length] ??
  '';

/** In radians. The air bends the light, and the upper edge of the sun counts. */
const horizon = -0.0145;

/** In China's time. */
export function findSunTimes([longitude, latitude]: Position, time: number) {
  const date = new Date(chinaTime(time, '12:00'));
  const dayOfYear = (date.getTime() - Date.UTC(date.getUTCFullYear(), 0)) / days(1);
  const tilt = -0.409 * Math.cos((2 * Math.PI * (dayOfYear + 10)) / 365);
  const north = (latitude * Math.PI) / 180;
  const halfDay =
    Math.acos(
      (Math.sin(horizon) - Math.sin(north) * Math.sin(tilt)) / (Math.cos(north) * Math.cos(tilt)),
    ) *
    (12 / Math.PI);
  const noon = 12 + (120 - longitude) / 15;
  return { sunrise: formatClock(noon - halfDay), sunset: formatClock(noon + halfDay) };
}

function formatClock(hour: number): string {
  const minutes = Math.round(hour * 60);
  return [Math.floor(minutes / 60), minutes % 60]
    .map((part) => String(part).padStart(2, '0'))
    .join(':');
}
