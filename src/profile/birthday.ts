/*
 * Converts between calendar dates with months from 1 and JavaScript dates with months from 0:
 * month 5 becomes index 4 and back.
 */
import type { Date as CalendarDate } from '#/proto/gen/types_pb';

/** Undefined for an incomplete date. */
export function readBirthday(day: CalendarDate | undefined): Date | undefined {
  // A part that is 0 counts as missing.
  if (!day?.year || !day.month || !day.day) return undefined;
  return new Date(day.year, day.month - 1, day.day);
}

export const toBirthday = (date: Date) => ({
  year: date.getFullYear(),
  month: date.getMonth() + 1,
  day: date.getDate(),
});
