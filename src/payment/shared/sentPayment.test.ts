/*
 * Checks how a balance settles an unanswered payment: 120,000 less 50,000 must leave exactly
 * 70,000 to count as paid, while 71,000 is unclear and an unchanged balance depends on the
 * payment's age.
 */
import { expect, it } from 'vitest';
import { judgePayment } from './sentPayment';

const sent = { amount: 50_000, balanceBefore: 120_000, sentAt: 1_000_000 };

it.each([
  ['at once', 0, 120_000, 'unknown'],
  ['as long as it may still happen', 59_999, 120_000, 'unknown'],
  ['after that', 60_000, 120_000, 'notPaid'],
  ['at once', 0, 70_000, 'paid'],
  ['days later', 300_000_000, 70_000, 'paid'],
  ['with new income', 0, 71_000, 'unclear'],
  ['on a phone whose clock was ahead', -3_600_000, 120_000, 'notPaid'],
])('%s (%i ms) a balance of %i means: %s', (_, age, balance, outcome) => {
  expect(judgePayment(sent, balance, sent.sentAt + age)).toBe(outcome);
});
