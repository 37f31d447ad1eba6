/*
 * Checks the texts for time ranges, deadlines and the picker. The inputs name no time zone, so
 * they are read as local time.
 */
import { timestampFromDate } from '@bufbuild/protobuf/wkt';
import { expect, it } from 'vitest';
import { formatCampaignTimeRange, formatDeadline, formatPickerDateTime } from './campaignTimes';

it.each([
  ['2026-05-16T09:00', '2026-05-16T16:30', '05.16 周六 09:00-16:30'],
  ['2026-12-06T08:05', '2026-12-07T08:05', '12.06 周天 08:05\u00a0- 12.07 周一 08:05'],
])('writes the time from %s to %s', (start, end, text) => {
  const campaign = {
    startTime: timestampFromDate(new Date(start)),
    endTime: timestampFromDate(new Date(end)),
  };
  expect(formatCampaignTimeRange(campaign)).toBe(text);
});

// Months count from 0 here, so 4 is May. The NaN date is invalid and has to give the placeholder,
// not a broken text.
it.each([
  [new Date(2024, 4, 18, 9, 5), '周六 05.18 09:05', '05月18日 周六 09:05'],
  [new Date(2024, 11, 1, 20), '周天 12.01 20:00', '12月01日 周天 20:00'],
  [new Date(Number.NaN), '--', '--'],
])('writes the deadline %s', (time, text, chosen) => {
  expect(formatDeadline(time)).toBe(text);
  expect(formatPickerDateTime(time)).toBe(chosen);
});
