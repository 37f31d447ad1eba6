/** The range for the start of a campaign. Without `start`, any time matches. */
export interface DateRange {
  start?: Date | undefined;
  end?: Date | undefined;
}

export interface CalendarDay {
  /** The start of the day. */
  date: Date;
  /** A past day that fills up the first week. It can't be chosen. */
  isPadding: boolean;
}

const addDays = (date: Date, days: number) =>
  new Date(date.getFullYear(), date.getMonth(), date.getDate() + days);

export const isSameDay = (a: Date, b: Date) => a.toDateString() === b.toDateString();

/** Begins on the Sunday before today and ends one day before the same date of the next month. */
export function listCalendarDays(now: Date): CalendarDay[] {
  const today = addDays(now, 0);
  const end = new Date(today.getFullYear(), today.getMonth() + 1, today.getDate());
  const padding = today.getDay() || 7;
  const days: CalendarDay[] = [];
  for (let date = addDays(today, -padding); date < end; date = addDays(date, 1)) {
    days.push({ date, isPadding: date < today });
  }
  return days;
}

/** The first tap sets the start. Later taps move the start to an earlier day, or the end to a later one. */
export function extendDateRange({ start, end }: DateRange, { date, isPadding }: CalendarDay) {
  if (isPadding) return { start, end };
  return !start || date < start ? { start: date, end } : { start, end: date };
}

export type DayMark = 'end' | 'inside';

export function markDay(date: Date, { start, end }: DateRange): DayMark | undefined {
  if ((start && isSameDay(date, start)) || (end && isSameDay(date, end))) return 'end';
  return start && end && start < date && date < end ? 'inside' : undefined;
}

export const quickDateRanges = {
  thisWeekend: '本周末',
  nextSevenDays: '一周内',
  inOneMonth: '一月内',
};

export type QuickDateRange = keyof typeof quickDateRanges;

export function pickQuickDateRange(kind: QuickDateRange, days: readonly CalendarDay[]): DateRange {
  const today = days.findIndex(({ isPadding }) => !isPadding);
  const ends: Record<QuickDateRange, [first: number, last: number]> = {
    // The calendar begins on a Sunday. On a Sunday, only that day is left of the weekend.
    thisWeekend: [6, 7],
    nextSevenDays: [today, today + 6],
    inOneMonth: [today, days.length - 1],
  };
  return ends[kind].reduce<DateRange>((range, index) => {
    const day = days[index];
    return day ? extendDateRange(range, day) : range;
  }, {});
}

/** Begins now if the first day is today, and ends at the end of the last day. */
export function completeDateRange({ start, end = start }: DateRange, now: Date): DateRange {
  if (!start || !end) return {};
  const lastSecond = new Date(end);
  lastSecond.setHours(23, 59, 59, 0);
  return { start: isSameDay(start, now) ? now : start, end: lastSecond };
}

/** Whether the time is in the range. An incomplete range matches any time. */
export function isWithin({ start, end }: DateRange, time: Date | undefined): boolean {
  return !start || !end || (time !== undefined && start <= time && time <= end);
}

/** "12.25 周五-1.3 周六", or the name of the filter without a range. */
export function describeDateRange({ start, end }: DateRange = {}): string {
  if (!start) return '时间';
  return end && !isSameDay(start, end)
    ? `${describeDay(start)}-${describeDay(end)}`
    : describeDay(start);
}

const describeDay = (date: Date) =>
  `${date.getMonth() + 1}.${date.getDate()} 周${'日一二三四五六'[date.getDay()]}`;
