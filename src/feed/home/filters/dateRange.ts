/** The days on which a campaign may begin. Without a start it may begin at any time. */
export interface DateRange {
  start?: Date | undefined;
  end?: Date | undefined;
}

export interface CalendarDay {
  /** Its midnight. */
  date: Date;
  /** Fills up the first week; it is over and can't be chosen. */
  isPadding: boolean;
}

const addDays = (date: Date, days: number) =>
  new Date(date.getFullYear(), date.getMonth(), date.getDate() + days);

export const isSameDay = (a: Date, b: Date) => a.toDateString() === b.toDateString();

/** Whole weeks from the Sunday before today, up to the day before the same date of next month. */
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

/** The first day begins the range, an earlier one moves its beginning, a later one its end. */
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
    // The calendar begins on a Sunday. On the last day of a weekend only that one is left.
    thisWeekend: [6, 7],
    nextSevenDays: [today, today + 6],
    inOneMonth: [today, days.length - 1],
  };
  return ends[kind].reduce<DateRange>((range, index) => {
    const day = days[index];
    return day ? extendDateRange(range, day) : range;
  }, {});
}

/** What is left of the first day, and the whole of the last one. */
export function completeDateRange({ start, end = start }: DateRange, now: Date): DateRange {
  if (!start || !end) return {};
  const lastSecond = new Date(end);
  lastSecond.setHours(23, 59, 59, 0);
  return { start: isSameDay(start, now) ? now : start, end: lastSecond };
}

/** Whether something begins on the chosen days. Without a whole range it may begin at any time. */
export function isWithin({ start, end }: DateRange, time: Date | undefined): boolean {
  return !start || !end || (time !== undefined && start <= time && time <= end);
}

/** "12.25 周五-1.3 周六", or what the filter is for while it is open. */
export function describeDateRange({ start, end }: DateRange = {}): string {
  if (!start) return '时间';
  return end && !isSameDay(start, end)
    ? `${describeDay(start)}-${describeDay(end)}`
    : describeDay(start);
}

const describeDay = (date: Date) =>
  `${date.getMonth() + 1}.${date.getDate()} 周${'日一二三四五六'[date.getDay()]}`;
