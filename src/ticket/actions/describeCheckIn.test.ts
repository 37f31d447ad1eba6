/*
 * Checks the question at four times around one start, each with and without claimable insurance.
 */
import { timestampFromDate } from '@bufbuild/protobuf/wkt';
import { expect, it } from 'vitest';
import { describeCheckIn } from './describeCheckIn';

/**
 * Months count from 0, so this is 20 May at 09:00, in local time like the days that
 * `describeCheckIn` compares.
 */
const start = new Date(2026, 4, 20, 9);

it.each([
  [
    'weeks before',
    new Date(2026, 4, 1),
    /^活动05月20日09:00才开始，验票后就不能退票了。确认使用后/,
  ],
  ['in the night before', new Date(2026, 4, 19, 23, 59), /^活动05月20日09:00才开始/],
  ['on the day', new Date(2026, 4, 20), /^确认使用后交易成功/],
  ['on the second day', new Date(2026, 4, 21), /^确认使用后交易成功/],
])('warns of using a ticket too early: %s', (_, now, text) => {
  const ticket = { startTime: timestampFromDate(start), isInsuranceClaimable: false };
  expect(describeCheckIn(ticket, now)).toMatch(text);
  // Not anchored with `^`, because the warning about the start comes before this text.
  expect(describeCheckIn({ ...ticket, isInsuranceClaimable: true }, now)).toMatch(/还没有领取保障/);
});
