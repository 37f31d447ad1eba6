/*
 * Writes the start and end of a ticket as one line of text, in local time.
 */
import type { Timestamp } from '@bufbuild/protobuf/wkt';
import { DateDisplayFormat, formatDateWithPattern, readTime } from '#/widgets/format/dateTime';
import { noValue } from '#/widgets/format/numbers';

/** "周六03.15 08:00-17:00". The end has a date only if it is on another day. */
export function formatTicketTimeRange(
  startTime: Timestamp | undefined,
  endTime: Timestamp | undefined,
): string {
  const [start, end] = [readTime(startTime), readTime(endTime)];
  // One missing time is enough to give the placeholder; half a range is never shown.
  if (!start || !end) return noValue;
  // getDay counts from 0 for Sunday, so the string must begin with 日.
  const weekday = `周${'日一二三四五六'[start.getDay()]}`;
  // Compares calendar days, not the duration: 23:00 to 01:00 gets a date at its end, too.
  const isSameDay = start.toDateString() === end.toDateString();
  const endFormat = isSameDay ? DateDisplayFormat.hourOnly : DateDisplayFormat.medium2;
  return `${weekday}${formatDateWithPattern(start, DateDisplayFormat.medium2)}-${formatDateWithPattern(end, endFormat)}`;
}
