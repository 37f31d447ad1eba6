/*
 * Checks the date texts with dates built from local parts, so the results don't depend on the
 * machine's time zone. Each test imports the module after the language is stubbed. The registry is
 * reset before each test, so a weekday formatter cached for one language can't reach the next
 * test.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';

beforeEach(() => vi.resetModules());
afterEach(() => vi.unstubAllGlobals());

/** Loads the module anew, because it reads the language only once. */
function loadOnPhone(language: string) {
  vi.stubGlobal('navigator', { language });
  return import('./dateTime');
}

test('formats a date with every pattern', async () => {
  const { DateDisplayFormat, formatDateWithPattern } = await loadOnPhone('zh-CN');
  // Maps each pattern's name to its text, so that one assertion covers all patterns.
  const forms = (date: Date) =>
    Object.fromEntries(
      Object.entries(DateDisplayFormat).map(([name, format]) => [
        name,
        formatDateWithPattern(date, format),
      ]),
    );

  expect(forms(new Date(2026, 11, 25, 14, 5))).toEqual({
    medium: '12月25日 14:05',
    medium2: '12.25 14:05',
    medium3: '12月25日14:05',
    long: '2026.12.25',
    longHour: '2026 12.25 14:05',
    weekMonthHourAbbr: '周五12.25 14:05',
    weekMonth: '12.25 周五',
    hourOnly: '14:05',
    dayLong: '20261225',
  });
  // A month and day of one digit tell padded from plain fields: `MM.dd` gives 03.05, `M.d` gives
  // 3.5.
  expect(forms(new Date(2026, 2, 5, 9, 30))).toMatchObject({
    medium: '03月05日 09:30',
    medium2: '03.05 09:30',
    weekMonthHourAbbr: '周四3.5 09:30',
    weekMonth: '3.5 周四',
    dayLong: '20260305',
  });
  // The set shrinks to one element only if every pattern gives the same text.
  expect(new Set(Object.values(forms(new Date(Number.NaN))))).toEqual(new Set(['--']));
});

test('names the weekday in English on an English phone', async () => {
  const { DateDisplayFormat, formatDateWithPattern } = await loadOnPhone('en-US');
  expect(formatDateWithPattern(new Date(2026, 11, 25), DateDisplayFormat.weekMonth)).toBe(
    '12.25 Fri',
  );
});

/**
 * Months count from zero, so this is 20 May.
 */
const now = new Date(2026, 4, 20, 14, 30);

// The hours 6, 12 and 18 still belong to the earlier period, so 18:59 is 下午 and 19:00 is 晚上. 31
// May seen from 1 June gets its date instead of 昨天, because the month is compared before the days
// are subtracted.
test.each([
  [new Date(2026, 4, 20, 0, 30), now, '凌晨00:30'],
  [new Date(2026, 4, 20, 6, 59), now, '凌晨06:59'],
  [new Date(2026, 4, 20, 12, 30), now, '上午12:30'],
  [new Date(2026, 4, 20, 14, 5), now, '下午14:05'],
  [new Date(2026, 4, 20, 18, 59), now, '下午18:59'],
  [new Date(2026, 4, 19, 19, 5), now, '昨天 晚上19:05'],
  [new Date(2026, 4, 18, 19, 0), now, '前天 晚上19:00'],
  [new Date(2026, 4, 17, 8, 0), now, '5月17日 上午08:00'],
  [new Date(2026, 4, 21, 8, 0), now, '5月21日 上午08:00'],
  [new Date(2026, 2, 5, 9, 30), now, '3月5日 上午09:30'],
  [new Date(2025, 4, 20, 9, 30), now, '2025年5月20日 上午09:30'],
  [new Date(2026, 4, 31, 9, 0), new Date(2026, 5, 1, 9, 0), '5月31日 上午09:00'],
  [new Date(Number.NaN), now, '--'],
])('formats the time %s relative to %s', async (time, from, text) => {
  const { formatRelativeTime } = await loadOnPhone('zh-CN');
  expect(formatRelativeTime(time, from)).toBe(text);
});

// The calendar day decides, not the hours passed: 23:59 of the day before gets a date. The year
// isn't shown, even for 2025.
test.each([
  [new Date(2026, 4, 20, 0, 1), '00:01'],
  [new Date(2026, 4, 19, 23, 59), '05-19 23:59'],
  [new Date(2025, 4, 20, 9, 30), '05-20 09:30'],
  [new Date(Number.NaN), '--'],
])('formats %s as %s in a list of conversations', async (time, text) => {
  const { formatConversationTime } = await loadOnPhone('zh-CN');
  expect(formatConversationTime(time, now)).toBe(text);
});
