/*
 * Writes the times and deadlines of campaigns as Chinese texts. Ranges and the picker text go
 * through `formatDayAndTime`, which puts the weekday between date and clock, while deadlines begin
 * with the weekday. A time that can't be read gives `noValue`.
 */
import type { Campaign } from '#/proto/gen/peltra/campaign_pb';
import {
  DateDisplayFormat,
  formatDateWithPattern,
  isValidDate,
  readTime,
} from '#/widgets/format/dateTime';
import { noValue } from '#/widgets/format/numbers';

/** Texts about campaigns write Sunday as "周天". */
const nameWeekday = (time: Date) => `周${'天一二三四五六'[time.getDay()]}`;

/** "周六 05.18 09:05" */
export const formatDeadline = (time: Date) =>
  isValidDate(time)
    ? `${nameWeekday(time)} ${formatDateWithPattern(time, DateDisplayFormat.medium2)}`
    : noValue;

/** "05.18 周六 09:00-16:30". The end has a date only if it is on another day. */
export function formatCampaignTimeRange({
  startTime,
  endTime,
}: Pick<Campaign, 'startTime' | 'endTime'>): string {
  const start = readTime(startTime);
  return start ? formatTimeRange(start, readTime(endTime)) : noValue;
}

export function formatTimeRange(start: Date, end?: Date): string {
  if (!end) return formatDayAndTime(start);
  // Compares local calendar days: from 20:00 to 02:00 is two days, so the end gets its date.
  return start.toDateString() === end.toDateString()
    ? `${formatDayAndTime(start)}-${formatDateWithPattern(end, DateDisplayFormat.hourOnly)}`
    : // No line begins with the dash.
      `${formatDayAndTime(start)}\u00a0- ${formatDayAndTime(end)}`;
}

/** "03月05日 周三 09:05" */
export const formatPickerDateTime = (time: Date) =>
  formatDayAndTime(time, DateDisplayFormat.medium);

/**
 * Needs a format that writes date and clock with one space between them: "05.18 09:05" is split
 * and becomes "05.18 周六 09:05".
 */
function formatDayAndTime(time: Date, format: DateDisplayFormat = DateDisplayFormat.medium2) {
  if (!isValidDate(time)) return noValue;
  const [day, clock] = formatDateWithPattern(time, format).split(' ');
  return `${day} ${nameWeekday(time)} ${clock}`;
}
