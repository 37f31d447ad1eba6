/*
 * Checks the date and price helpers of the subscription code with fixed inputs and no backend. One
 * fixed time serves as the present, and statusOf places the end of an edition relative to it, so
 * cases can sit right at the limits. The later tests cover texts, including input that gives no
 * usable number or date.
 */
import { create } from '@bufbuild/protobuf';
import { expect, it } from 'vitest';
import {
  GetStatusResponseSchema,
  PlanSchema,
  SubscriptionStatus,
} from '#/proto/gen/subscription_pb';
import { isProfessionalAt } from '../shared/professionalEdition';
import { isAboutToEnd, isReminderDue } from './expiringReminder';
import { formatExpiry } from './ProfessionalExpiringView';
import { describeDailyPrice, describeExpiry } from './planTexts';

const now = new Date(2025, 2, 3, 8);
const { NONE, PROFESSIONAL } = SubscriptionStatus;

/**
 * Without hoursLeft the status has no expiration time, which endOfSubscription reads as 0, long
 * past. The sum must come out whole, since BigInt throws on a fraction: 48 hours and 59 minutes
 * add 176,340 seconds.
 */
function statusOf(status: SubscriptionStatus, hoursLeft?: number) {
  const seconds = BigInt(now.getTime() / 1000 + (hoursLeft ?? 0) * 3600);
  const subscriptionExpirationTime = hoursLeft === undefined ? undefined : { seconds };
  return create(GetStatusResponseSchema, { status, subscriptionExpirationTime });
}

// The booleans are the results of isProfessionalAt and isAboutToEnd, in that order. Hours are
// rounded down, so 48 hours and 59 minutes count as 48 and remind, while 49 don't.
it.each([
  ['an edition that has run out', statusOf(PROFESSIONAL, -1), false, false],
  ['an edition without an end', statusOf(PROFESSIONAL), false, false],
  ['no edition', statusOf(NONE, 24), false, false],
  ['a last hour', statusOf(PROFESSIONAL, 1), true, true],
  ['48 hours and 59 minutes', statusOf(PROFESSIONAL, 48 + 59 / 60), true, true],
  ['49 hours', statusOf(PROFESSIONAL, 49), true, false],
])('is active and reminds correctly for %s', (_, status, isActive, isReminded) => {
  expect([isProfessionalAt(status, now.getTime()), isAboutToEnd(status, now)]).toEqual([
    isActive,
    isReminded,
  ]);
});

it('reminds again after thirty full days', () => {
  const daysAgo = (days: number) => new Date(now.getTime() - days * 86_400_000);
  expect(isReminderDue(daysAgo(29 + 23 / 24), now)).toBe(false);
  expect(isReminderDue(daysAgo(30), now)).toBe(true);
  // Minus 365 days ago is a year ahead, so the age is negative and the reminder is due.
  expect(isReminderDue(daysAgo(-365), now)).toBe(true);
});

it('formats the end with padded numbers', () => {
  expect(formatExpiry(new Date(2025, 2, 5, 9, 5))).toBe('2025-03-05 09:05');
});

// 299 / 365 is about 0.819 and shows as 0.82. The word gives NaN and a duration of 0 gives
// Infinity; neither is finite, so the result is undefined.
it.each([
  ['30.00', 30, '1.00'],
  ['299', 365, '0.82'],
  ['', 30, undefined],
  ['free', 30, undefined],
  ['30.00', 0, undefined],
])('computes the daily price of %s yuan for %i days', (value, durationDays, expected) => {
  expect(describeDailyPrice(create(PlanSchema, { price: { value }, durationDays }))).toBe(expected);
});

// At 21:00 UTC it is already 6 March in zones three or more hours ahead, yet the text must say the
// 5th.
it('shows the last day in UTC', () => {
  expect(describeExpiry(Date.UTC(2026, 2, 5, 21))).toBe('有效期至2026.03.05');
  expect(describeExpiry(Number.POSITIVE_INFINITY)).toBe('有效期至--');
});
