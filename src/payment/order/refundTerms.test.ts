/*
 * Checks which refund rules and which payout text an order page shows. Each table case builds a
 * summary, passes it through selectRefundRules and then describeRefundRules, and compares whole
 * rows, so the choice of policy, the dates and the amounts are tested together. The fixtures hold
 * just the fields that the code under test reads, which is why they are cast.
 */
import { create } from '@bufbuild/protobuf';
import { timestampFromDate } from '@bufbuild/protobuf/wkt';
import { expect, it } from 'vitest';
import { describeRefundRules } from '#/post/shared/refund/refundTiers';
import { RefundPolicySchema } from '#/proto/gen/peltra/campaign_pb';
import type { OrderCampaignSummary, PlaceOrderData } from './placeOrderData';
import { describePayout, selectRefundRules } from './refundTerms';

const startTime = timestampFromDate(new Date(2026, 4, 31, 9));
const quitDeadline = timestampFromDate(new Date(2026, 4, 29, 9));
/**
 * 48 hours before the start on 31 May at 09:00 is 29 May at 09:00, the same moment as
 * quitDeadline, so the tiers meet without a gap.
 */
const refundPolicy = create(RefundPolicySchema, {
  items: [{ hoursBefore: 48, refundPercent: 30 }],
});

it.each<[string, boolean, Partial<OrderCampaignSummary>, string[]]>([
  [
    'the policy of the group',
    false,
    { refundPolicy, quitDeadline },
    ['05月29日09:00前 100% ￥99.50', '05月31日09:00前 30% ￥29.85', '05月31日09:00后 0% ￥0'],
  ],
  [
    'free to leave until the start',
    false,
    { quitDeadline: startTime },
    ['05月31日09:00前 100% ￥99.50', '05月31日09:00后 0% ￥0'],
  ],
  [
    'a deadline alone',
    false,
    { quitDeadline },
    ['05月29日09:00前 随时可退', '05月29日09:00后 特殊原因协商'],
  ],
  [
    'the same to somebody on the waiting list, who may get a place',
    true,
    { refundPolicy, quitDeadline },
    ['05月29日09:00前 100% ￥99.50', '05月31日09:00前 30% ￥29.85', '05月31日09:00后 0% ￥0'],
  ],
])('shows %s', (_, isWaiting, terms, rows) => {
  // The price is in fen: 30% of 9950 is 2985, shown as ￥29.85.
  const summary = { startTime, price: 9950, ...terms } as OrderCampaignSummary;
  const rules = selectRefundRules({ summary, isWaiting } as PlaceOrderData);
  const table = describeRefundRules(rules, new Date(2026, 4, 1));
  expect(table?.rows.map(({ cells }) => cells.join(' '))).toEqual(rows);
});

it('uses the paid price, although the price has changed since', () => {
  const summary = { startTime, refundPolicy, price: 30_000 } as OrderCampaignSummary;
  const order = { totalPrice: 25_600, ticketCount: 2 };
  // 25,600 fen for 2 tickets gives 12,800 each; the summary's 30,000 must not appear.
  expect(selectRefundRules({ summary, order } as PlaceOrderData).price).toBe(12_800);
});

it('names the day on which the organiser gets the money', () => {
  const summary = { startTime } as OrderCampaignSummary;
  const describe = (isWaiting: boolean) => describePayout({ summary, isWaiting } as PlaceOrderData);
  // The start on 31 May at 09:00 plus 24 hours crosses into June.
  expect(describe(false)).toBe('活动费用在验票时或06月01日09:00后支付给主理人');
  expect(describe(true)).toContain('\n将根据候补付款顺序自动补位。');
});
