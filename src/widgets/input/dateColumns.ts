/*
 * Describes a date picker as a row of number wheels, without rendering anything. Each mode lists
 * its date parts from the largest unit to the smallest, and a part knows how to read its number
 * from a date and how to write a new one. `buildDateColumns` combines these parts with the allowed
 * range. The columns hold for one date only: after a turn, they must be built again from the date
 * that `turnTo` returned.
 */
import { padTwoDigits } from '../format/numbers';

export type DateTimePickerMode = 'date' | 'monthYear' | 'dateAndTime';

/** One wheel of a date picker: a range of whole numbers with a selected one. */
export interface DateColumn {
  name: string;
  first: number;
  last: number;
  value: number;
  label: (value: number) => string;
  isWide?: boolean;
  /** The date after this wheel has turned to `value`, limited to the allowed range. */
  turnTo: (value: number) => Date;
}

interface DatePart {
  name: string;
  first: number;
  last: (date: Date) => number;
  read: (date: Date) => number;
  write: (date: Date, value: number) => Date;
  label: (value: number) => string;
  isWide?: boolean;
}

const dayMs = 24 * 60 * 60 * 1000;

/**
 * `month` counts from 0. Day 0 of the following month is the last day of this one: (2024, 1) gives
 * 29.
 */
function countDaysInMonth(year: number, month: number): number {
  return new Date(year, month + 1, 0).getDate();
}

/**
 * Shortens the day to fit the month. Otherwise `Date` would roll over: 31 April would become 1
 * May. The time of day is dropped.
 */
function onMonth(date: Date, year: number, month: number): Date {
  return new Date(year, month, Math.min(date.getDate(), countDaysInMonth(year, month)));
}

/** Days since 1970. One continuous number lets a wheel turn from one month into the next. */
function toDayNumber(date: Date): number {
  // Reads the local calendar day but counts it in UTC, where each day has 24 hours. Local
  // midnights can be 23 or 25 hours apart when clocks change, which would give fractions.
  return Date.UTC(date.getFullYear(), date.getMonth(), date.getDate()) / dayMs;
}

/**
 * The reverse of `toDayNumber`: the UTC fields name the calendar day, from which a local date is
 * built.
 */
function fromDayNumber(dayNumber: number, hour = 0, minute = 0): Date {
  const utc = new Date(dayNumber * dayMs);
  return new Date(utc.getUTCFullYear(), utc.getUTCMonth(), utc.getUTCDate(), hour, minute);
}

/** 今天 or 12月25日 周五; with the year if it isn't the current one. */
function labelDay(dayNumber: number): string {
  const today = new Date();
  if (dayNumber === toDayNumber(today)) return '今天';
  const date = fromDayNumber(dayNumber);
  const year = date.getFullYear() === today.getFullYear() ? '' : `${date.getFullYear()}年`;
  const weekday = '日一二三四五六'[date.getDay()];
  return `${year}${date.getMonth() + 1}月${date.getDate()}日 周${weekday}`;
}

const year: DatePart = {
  name: '年',
  first: Number.NEGATIVE_INFINITY,
  last: () => Number.POSITIVE_INFINITY,
  read: (date) => date.getFullYear(),
  write: (date, value) => onMonth(date, value, date.getMonth()),
  label: (value) => `${value}年`,
};

const month: DatePart = {
  name: '月',
  first: 1,
  last: () => 12,
  read: (date) => date.getMonth() + 1,
  write: (date, value) => onMonth(date, date.getFullYear(), value - 1),
  label: (value) => `${value}月`,
};

const day: DatePart = {
  name: '日',
  first: 1,
  last: (date) => countDaysInMonth(date.getFullYear(), date.getMonth()),
  read: (date) => date.getDate(),
  write: (date, value) => new Date(date.getFullYear(), date.getMonth(), value),
  label: (value) => `${value}日`,
};

const calendarDay: DatePart = {
  name: '日期',
  first: Number.NEGATIVE_INFINITY,
  last: () => Number.POSITIVE_INFINITY,
  read: toDayNumber,
  write: (date, value) => fromDayNumber(value, date.getHours(), date.getMinutes()),
  label: labelDay,
  isWide: true,
};

const hour: DatePart = {
  name: '时',
  first: 0,
  last: () => 23,
  read: (date) => date.getHours(),
  write: (date, value) => fromDayNumber(toDayNumber(date), value, date.getMinutes()),
  label: (value) => `${padTwoDigits(value)}时`,
};

const minute: DatePart = {
  name: '分',
  first: 0,
  last: () => 59,
  read: (date) => date.getMinutes(),
  write: (date, value) => fromDayNumber(toDayNumber(date), date.getHours(), value),
  label: (value) => `${padTwoDigits(value)}分`,
};

/**
 * The order matters: `buildDateColumns` limits a wheel according to those before it. The first
 * wheel of each mode is always limited at both ends, so the infinite ends of `year` and
 * `calendarDay` never reach a column.
 */
const partsOfMode: Record<DateTimePickerMode, readonly DatePart[]> = {
  date: [year, month, day],
  monthYear: [year, month],
  dateAndTime: [calendarDay, hour, minute],
};

interface DateLimits {
  min?: Date;
  max?: Date;
}

const earliest = new Date(1900, 0, 1);
const latest = new Date(2100, 11, 31, 23, 59);

/** Limits each wheel to the allowed range: in the last year, the months end with the last allowed one. */
export function buildDateColumns(
  mode: DateTimePickerMode,
  date: Date,
  { min = earliest, max = latest }: DateLimits = {},
): DateColumn[] {
  // True while all wheels so far stand at their limit. With a `max` of 15 March 2026, the months
  // end at 3 only in 2026, and the days end at 15 only in March 2026.
  let isAtMin = true;
  let isAtMax = true;
  return partsOfMode[mode].map(({ name, first, last, read, write, label, isWide }) => {
    const value = read(date);
    const column: DateColumn = {
      name,
      first: isAtMin ? read(min) : first,
      last: isAtMax ? read(max) : last(date),
      value,
      label,
      isWide,
      // A turn can leave the range although the wheel's own row is allowed, because the smaller
      // parts are kept: 20 September 2025 plus a year passes that `max`.
      turnTo: (turned) => clampDate(write(date, turned), { min, max }),
    };
    isAtMin &&= value === column.first;
    isAtMax &&= value === column.last;
    return column;
  });
}

/**
 * Outside the range, the result is the limit object itself and not a copy, so callers shouldn't
 * modify it.
 */
export function clampDate(date: Date, { min = earliest, max = latest }: DateLimits): Date {
  if (date < min) return min;
  return date > max ? max : date;
}
