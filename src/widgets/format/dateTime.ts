import { type Timestamp, timestampDate } from '@bufbuild/protobuf/wkt';
import { noValue, padTwoDigits } from './numbers';

/** Date patterns. yyyy, MM, dd, HH and mm are padded, M and d are not, E is the weekday. Other text is copied. */
export const DateDisplayFormat = {
  /** 12月25日 14:05 */
  medium: 'MM月dd日 HH:mm',
  /** 12.25 14:05 */
  medium2: 'MM.dd HH:mm',
  /** 12月25日14:05 */
  medium3: 'MM月dd日HH:mm',
  /** 2026.12.25 */
  long: 'yyyy.MM.dd',
  /** 2026 12.25 14:05 */
  longHour: 'yyyy MM.dd HH:mm',
  /** 周五12.25 14:05 */
  weekMonthHourAbbr: 'EM.d HH:mm',
  /** 12.25 周五 */
  weekMonth: 'M.d E',
  /** 14:05 */
  hourOnly: 'HH:mm',
  /** 20261225 */
  dayLong: 'yyyyMMdd',
} as const;

export type DateDisplayFormat = (typeof DateDisplayFormat)[keyof typeof DateDisplayFormat];

const fields: Record<string, (date: Date) => string | number> = {
  yyyy: (date) => String(date.getFullYear()).padStart(4, '0'),
  MM: (date) => padTwoDigits(date.getMonth() + 1),
  M: (date) => date.getMonth() + 1,
  dd: (date) => padTwoDigits(date.getDate()),
  d: (date) => date.getDate(),
  HH: (date) => padTwoDigits(date.getHours()),
  mm: (date) => padTwoDigits(date.getMinutes()),
  E: (date) => weekdayName(date),
};

/** False for an invalid date. */
export const isValidDate = (time: Date): boolean => !Number.isNaN(time.getTime());

/** Undefined for a timestamp that is missing or out of range. */
export function readTime(timestamp: Timestamp | undefined): Date | undefined {
  const time = timestamp && timestampDate(timestamp);
  return time && isValidDate(time) ? time : undefined;
}

/** Uses local time. The weekday is in the phone's language. */
export function formatDateWithPattern(date: Date, format: DateDisplayFormat): string {
  if (!isValidDate(date)) return noValue;
  return format.replace(/yyyy|MM?|dd?|HH|mm|E/g, (letters) => String(fields[letters]?.(date)));
}

let weekdayFormat: Intl.DateTimeFormat | undefined;

function weekdayName(date: Date): string {
  // `Intl.DateTimeFormat` is slow at its first use, and the first list would wait for it.
  if (navigator.language === 'zh-CN') return `周${'日一二三四五六'[date.getDay()]}`;
  weekdayFormat ??= new Intl.DateTimeFormat(navigator.language, { weekday: 'short' });
  return weekdayFormat.format(date);
}

/** The time of a message relative to `now`: "下午14:05", "昨天 晚上19:05", "3月5日 上午09:30". */
export function formatRelativeTime(time: Date, now: Date): string {
  if (!isValidDate(time)) return noValue;
  const clock = dayPeriodWord(time) + formatDateWithPattern(time, DateDisplayFormat.hourOnly);
  const day = `${time.getMonth() + 1}月${time.getDate()}日 ${clock}`;
  if (time.getFullYear() !== now.getFullYear()) return `${time.getFullYear()}年${day}`;
  if (time.getMonth() !== now.getMonth()) return day;

  const daysAgo = now.getDate() - time.getDate();
  if (daysAgo === 0) return clock;
  if (daysAgo === 1) return `昨天 ${clock}`;
  if (daysAgo === 2) return `前天 ${clock}`;
  return day;
}

/** The time of the last message in a list of conversations: "14:05" today, else "12-25 14:05". */
export function formatConversationTime(time: Date, now: Date): string {
  if (!isValidDate(time)) return noValue;
  const clock = formatDateWithPattern(time, DateDisplayFormat.hourOnly);
  if (time.toDateString() === now.toDateString()) return clock;
  return `${padTwoDigits(time.getMonth() + 1)}-${padTwoDigits(time.getDate())} ${clock}`;
}

function dayPeriodWord(time: Date): string {
  const hour = time.getHours();
  if (hour <= 6) return '凌晨';
  if (hour <= 12) return '上午';
  return hour > 18 ? '晚上' : '下午';
}
