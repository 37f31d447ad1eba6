/*
 * Checks the calendar, the picking and completing of ranges, the matching of times and the labels
 * against fixed dates. The current time is passed in as an argument, so no clock has to be faked.
 */
import { expect, it } from 'vitest';
import {
  completeDateRange,
  type DateRange,
  describeDateRange,
  extendDateRange,
  isWithin,
  listCalendarDays,
  markDay,
  pickQuickDateRange,
  type QuickDateRange,
} from './campaignDates';

/**
 * JavaScript reads a date without a time as UTC. The added midnight makes it local, like the dates
 * the calendar builds.
 */
const at = (text: string) => new Date(`${text}${text.includes('T') ? '' : 'T00:00'}`);
const describe = ({ start, end }: DateRange) =>
  [start, end].map((date) => date && `${date.getMonth() + 1}/${date.getDate()}`);

// On a Sunday a whole past week comes first, hence 7. From January 31 the end rolls over: February
// 31, 2026 is March 3, so the last day is March 2.
it.each([
  // a Thursday, a Saturday, a Sunday, and a date that the next month doesn't have
  ['2026-08-13T15:00', 4, '2026-08-09', '2026-09-12'],
  ['2026-08-15', 6, '2026-08-09', '2026-09-14'],
  ['2026-08-16', 7, '2026-08-09', '2026-09-15'],
  ['2026-12-25', 5, '2026-12-20', '2027-01-24'],
  ['2026-01-31', 6, '2026-01-25', '2026-03-02'],
])('on %s the calendar begins with %i days that are over', (now, padding, first, last) => {
  const days = listCalendarDays(at(now));
  expect(days.filter(({ isPadding }) => isPadding)).toHaveLength(padding);
  expect(days[0]?.date).toEqual(at(first));
  expect(days.at(-1)?.date).toEqual(at(last));
});

// On Sunday 8/16 the calendar starts at 8/9, so index 6 is 8/15, a padding day that is ignored.
// Index 7 then becomes the start, and the end stays undefined.
it.each<[string, QuickDateRange, unknown[]]>([
  ['2026-08-13', 'thisWeekend', ['8/15', '8/16']],
  ['2026-08-15', 'thisWeekend', ['8/15', '8/16']],
  ['2026-08-16', 'thisWeekend', ['8/16', undefined]],
  ['2026-08-16', 'nextSevenDays', ['8/16', '8/22']],
  ['2026-08-13', 'inOneMonth', ['8/13', '9/12']],
])('on %s, %s means %s', (now, kind, ends) => {
  expect(describe(pickQuickDateRange(kind, listCalendarDays(at(now))))).toEqual(ends);
});

// With both ends set, a day between them moves the end, because only a day before the start moves
// the start.
it.each([
  ['a first day', {}, '2026-08-20', ['8/20', undefined]],
  ['a later day', { start: at('2026-08-20') }, '2026-08-22', ['8/20', '8/22']],
  [
    'a day between',
    { start: at('2026-08-20'), end: at('2026-08-25') },
    '2026-08-22',
    ['8/20', '8/22'],
  ],
  [
    'an earlier day',
    { start: at('2026-08-20'), end: at('2026-08-25') },
    '2026-08-18',
    ['8/18', '8/25'],
  ],
])('%s moves one end of the range', (_, range, date, ends) => {
  expect(describe(extendDateRange(range, { date: at(date), isPadding: false }))).toEqual(ends);
  // The same date as padding must leave both ends as they were.
  expect(extendDateRange(range, { date: at(date), isPadding: true })).toMatchObject(range);
});

// The tested days are midnights, while the range starts at 15:00 and ends at 23:59:59. The ends
// are found by calendar day, since comparing times would leave the 20th unmarked.
it('marks the ends of a range and the days between, at any time of day', () => {
  const range = { start: at('2026-08-20T15:00'), end: at('2026-08-22T23:59:59') };
  const marks = [19, 20, 21, 22, 23].map((day) => markDay(at(`2026-08-${day}`), range));
  expect(marks).toEqual([undefined, 'end', 'inside', 'end', undefined]);
});

/**
 * The afternoon time shows that a range starting today begins now and not at midnight. With no end
 * given, the first day is also the last.
 */
const now = at('2026-08-13T15:00');
it.each([
  ['nothing', {}, {}],
  ['today', { start: at('2026-08-13') }, { start: now, end: at('2026-08-13T23:59:59') }],
  [
    'two days',
    { start: at('2026-08-14'), end: at('2026-08-15') },
    { start: at('2026-08-14'), end: at('2026-08-15T23:59:59') },
  ],
])('completes %s', (_, range, expected) => {
  expect(completeDateRange(range, now)).toEqual(expected);
});

/**
 * Ends in the last second of Sunday, the form completeDateRange produces, so an evening start
 * still counts.
 */
const weekend = { start: at('2026-08-15'), end: at('2026-08-16T23:59:59') };
it.each([
  ['at its very beginning', weekend, at('2026-08-15'), true],
  ['on its last evening', weekend, at('2026-08-16T21:00'), true],
  ['in another week', weekend, at('2026-08-22T09:00'), false],
  ['at a time that nobody knows', weekend, undefined, false],
  ['without a range', {}, undefined, true],
])('tells what begins in a range: %s', (_, range, time, expected) => {
  expect(isWithin(range, time)).toBe(expected);
});

// The third range has two different times on one day and gets a single label. The fourth crosses
// the year, which the label doesn't show.
it.each([
  [undefined, '时间'],
  [{}, '时间'],
  [{ start: at('2026-12-25T09:00'), end: at('2026-12-25T23:59:59') }, '12.25 周五'],
  [{ start: at('2026-12-25'), end: at('2027-01-03') }, '12.25 周五-1.3 周日'],
])('names the range %o', (range, text) => {
  expect(describeDateRange(range)).toBe(text);
});
