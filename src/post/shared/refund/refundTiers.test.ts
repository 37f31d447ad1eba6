/*
 * Checks the refund table as plain text, one string per row, and the choice of the policy that
 * applies to a campaign. The cases share one start time, and the current time is passed in, so the
 * results don't depend on the day of the run.
 */
import { create } from '@bufbuild/protobuf';
import { timestampFromDate } from '@bufbuild/protobuf/wkt';
import { expect, it } from 'vitest';
import { CampaignSchema, RefundPolicySchema } from '#/proto/gen/peltra/campaign_pb';
import { describeRefundRules, effectiveRefundPolicy, type RefundRules } from './refundTiers';

/**
 * JavaScript counts months from 0, so this is 20 May, 09:00 local time.
 */
const start = new Date(2026, 4, 20, 9);
const startTime = timestampFromDate(start);
const policyOf = (...tiers: [hoursBefore: number, refundPercent: number][]) =>
  create(RefundPolicySchema, {
    items: tiers.map(([hoursBefore, refundPercent]) => ({ hoursBefore, refundPercent })),
  });

/** Writes expired rows in brackets. */
function describe(rules: Partial<RefundRules>, now: Date): string[] | undefined {
  // The rules are spread last, so a case could replace the shared start time. No table gives
  // undefined instead of an empty list.
  return describeRefundRules({ startTime, ...rules }, now)?.rows.map(({ cells, isExpired }) => {
    const text = cells.join(' ');
    return isExpired ? `[${text}]` : text;
  });
}

const longBefore = new Date(2026, 4, 1);
/**
 * Midnight, nine hours before the start: a deadline 24 hours ahead (19 May, 09:00) is over, but
 * the start is not. With a price of 9950 fen, 80% is 7960 fen, shown as 79.60.
 */
const dayOfStart = new Date(2026, 4, 20);

it.each<[string, Partial<RefundRules>, Date, string[] | undefined]>([
  [
    'one tier with amounts',
    { policy: policyOf([24, 80]), price: 9950 },
    dayOfStart,
    ['[05月19日09:00前 100% ￥99.50]', '05月20日09:00前 80% ￥79.60', '05月20日09:00后 0% ￥0'],
  ],
  [
    'the earliest of several tiers',
    { policy: policyOf([3, 10], [48, 30], [24, 20]) },
    longBefore,
    ['05月18日09:00前 100%', '05月20日09:00前 30%', '05月20日09:00后 0%'],
  ],
  [
    'free until the start',
    { policy: policyOf([0, 100]) },
    longBefore,
    ['05月20日09:00前 100%', '05月20日09:00后 0%'],
  ],
  [
    'no policy, but a deadline',
    { policy: policyOf(), deadline: startTime },
    new Date(2026, 4, 21),
    ['[05月20日09:00前 随时可退]', '05月20日09:00后 特殊原因协商'],
  ],
  ['nothing known', { policy: policyOf() }, longBefore, undefined],
])('%s', (_, rules, now, rows) => {
  expect(describe(rules, now)).toEqual(rows);
});

it('takes "free to leave until the start" for a policy', () => {
  const quitDeadline = timestampFromDate(longBefore);
  const tiersOf = (fields: object) =>
    effectiveRefundPolicy(create(CampaignSchema, { startTime, ...fields }))?.items.map(
      ({ hoursBefore, refundPercent }) => [hoursBefore, refundPercent],
    );
  expect(tiersOf({ quitDeadline: startTime })).toEqual([[0, 100]]);
  expect(tiersOf({ quitDeadline: startTime, refundPolicy: policyOf([48, 30]) })).toEqual([
    [48, 30],
  ]);
  // The deadline differs from the start and the policy has no items, so neither source gives a
  // policy.
  expect(tiersOf({ quitDeadline, refundPolicy: policyOf() })).toBeUndefined();
});
