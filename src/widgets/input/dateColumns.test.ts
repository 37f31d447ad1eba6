/*
 * Tests the date wheels without rendering them: what date a turn gives, and which rows each wheel
 * offers near the limits of the range.
 */
import { expect, it } from 'vitest';
import { buildDateColumns, type DateTimePickerMode } from './dateColumns';

/**
 * Turns by a number of rows from the selected one, as a person would.
 */
function turn(mode: DateTimePickerMode, date: Date, name: string, by: number, range = {}) {
  const column = buildDateColumns(mode, date, range).find((one) => one.name === name);
  return column?.turnTo(column.value + by);
}

it.each([
  ['a leap day into a common year', 'date', new Date(2024, 1, 29), '年', 1, new Date(2025, 1, 28)],
  ['the 31st into a short month', 'date', new Date(2026, 2, 31), '月', 1, new Date(2026, 3, 30)],
  [
    'from one year into the next',
    'dateAndTime',
    new Date(2026, 11, 31, 20, 5),
    '日期',
    1,
    new Date(2027, 0, 1, 20, 5),
  ],
  [
    'the hour, to the full minute',
    'dateAndTime',
    new Date(2026, 4, 1, 9, 30, 12),
    '时',
    -9,
    new Date(2026, 4, 1, 0, 30),
  ],
] as const)('turns %s', (_, mode, date, name, by, turned) => {
  // The hour case goes from 9 to 0 and loses its 12 seconds, because the date is rebuilt from hour
  // and minute only.
  expect(turn(mode, date, name, by)).toEqual(turned);
});

it('limits the wheels to the allowed range', () => {
  const range = { min: new Date(2025, 5, 10, 14, 20), max: new Date(2026, 2, 15, 8, 0) };
  const ends = (mode: DateTimePickerMode, date: Date) =>
    buildDateColumns(mode, date, range).map(({ first, last }) => [first, last]);

  expect(ends('date', new Date(2026, 2, 3))).toEqual([
    [2025, 2026],
    [1, 3],
    [1, 15],
  ]);
  // June 2025 is the first allowed month, so its days begin at 10, but they end with the month at
  // 30.
  expect(ends('date', new Date(2025, 5, 30))).toEqual([
    [2025, 2026],
    [6, 12],
    [10, 30],
  ]);
  expect(ends('dateAndTime', new Date(2025, 5, 10, 14, 40)).slice(1)).toEqual([
    [14, 23],
    [20, 59],
  ]);
  // 20 September 2026 lies beyond the range, so the result is `max` itself, including its time.
  expect(turn('date', new Date(2025, 8, 20), '年', 1, range)).toEqual(range.max);
});
