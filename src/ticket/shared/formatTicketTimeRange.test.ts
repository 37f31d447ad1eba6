/*
 * Checks a range within one day, a range over two days and a missing end.
 */
import { timestampFromDate } from '@bufbuild/protobuf/wkt';
import { expect, it } from 'vitest';
import { formatTicketTimeRange } from './formatTicketTimeRange';

/**
 * Months count from 0, so 2 is March; 15 March 2025 is a Saturday.
 */
const at = (day: number, hour: number) => timestampFromDate(new Date(2025, 2, day, hour));

it.each([
  [at(15, 8), at(15, 17), '周六03.15 08:00-17:00'],
  [at(15, 8), at(16, 17), '周六03.15 08:00-03.16 17:00'],
  [at(15, 8), undefined, '--'],
])('%#', (start, end, text) => {
  expect(formatTicketTimeRange(start, end)).toBe(text);
});
