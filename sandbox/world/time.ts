import { type Timestamp, timestampFromMs } from '@bufbuild/protobuf/wkt';

/** Times are counted in milliseconds; messages carry them as time stamps. */
export const hours = (count: number) => Math.round(count * 3_600_000);
export const days = (count: number) => hours(count * 24);

export const toTimestamp = (milliseconds: number): Timestamp => timestampFromMs(milliseconds);

const chinaOffset = hours(8);

/** The moment at which the clocks of China show `clock` ("08:30"), so many days after that of `now`. */
export function chinaTime(now: number, clock: string, dayOffset = 0): number {
  const [hour = 0, minute = 0] = clock.split(':').map(Number);
  const midnight = Math.floor((now + chinaOffset) / days(1)) * days(1) - chinaOffset;
  return midnight + days(dayOffset) + hours(hour + minute / 60);
}

/** From 0 for Sunday to 6 for Saturday. */
export const chinaWeekday = (moment: number): number => new Date(moment + chinaOffset).getUTCDay();

export const chinaHour = (moment: number): number => new Date(moment + chinaOffset).getUTCHours();

/** When a month begins in China; it may be one of the year before or after. */
export const startOfMonth = (year: number, month: number): number =>
  Date.UTC(year, month - 1) - chinaOffset;
