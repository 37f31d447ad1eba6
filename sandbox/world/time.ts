import { type Timestamp, timestampFromMs } from '@bufbuild/protobuf/wkt';

/** Times are in milliseconds, except in messages. */
export const hours = (count: number) => Math.round(count * 3_600_000);
export const days = (count: number) => hours(count * 24);

export const toTimestamp = (milliseconds: number): Timestamp => timestampFromMs(milliseconds);

const chinaOffset = hours(8);

/** The time `clock` ("08:30") in China, on the day of `now` plus `dayOffset` days. */
export function chinaTime(now: number, clock: string, dayOffset = 0): number {
  const [hour = 0, minute = 0] = clock.split(':').map(Number);
  const midnight = Math.floor((now + chinaOffset) / days(1)) * days(1) - chinaOffset;
  return midnight + days(dayOffset) + hours(hour + minute / 60);
}

/** 0 is Sunday. */
export const chinaWeekday = (moment: number): number => new Date(moment + chinaOffset).getUTCDay();

export const chinaHour = (moment: number): number => new Date(moment + chinaOffset).getUTCHours();

/** In China's time. Months below 1 or above 12 belong to other years. */
export const startOfMonth = (year: number, month: number): number =>
  Date.UTC(year, month - 1) - chinaOffset;
