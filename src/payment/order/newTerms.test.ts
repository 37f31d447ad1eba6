/*
 * Checks the text that lists changed order terms by comparing a base campaign with a copy that has
 * some fields changed. A row gives the changes, whether there is an order, and the expected lines,
 * which are joined with line breaks because `describeNewTerms` returns one string. The clock is
 * fixed, so refund rows don't expire as real time passes.
 */
import { create } from '@bufbuild/protobuf';
import { timestampFromDate } from '@bufbuild/protobuf/wkt';
import { expect, it } from 'vitest';
import { RefundPolicySchema } from '#/proto/gen/peltra/campaign_pb';
import { describeNewTerms } from './newTerms';
import type { OrderCampaignSummary, PlaceOrderData } from './placeOrderData';

const on = (day: number, hour: number) => timestampFromDate(new Date(2026, 4, day, hour));
const refund = (hoursBefore: number, refundPercent: number) => ({
  refundPolicy: create(RefundPolicySchema, { items: [{ hoursBefore, refundPercent }] }),
});
const summary = {
  startTime: on(31, 9),
  endTime: on(31, 16),
  quitDeadline: on(29, 9),
  placeName: '九溪',
  groupName: '含住宿',
  hasInsurance: true,
  price: 6000,
  ...refund(48, 50),
} as OrderCampaignSummary;

it.each<[string, Partial<OrderCampaignSummary>, boolean, string[]]>([
  ['nothing', {}, false, []],
  [
    'the day',
    { startTime: on(21, 9), endTime: on(21, 16) },
    false,
    ['时间：05.21 周四 09:00-16:00', '退款：05月21日09:00前 50%'],
  ],
  ['the place', { placeName: '龙井' }, false, ['地点：龙井']],
  ['the group', { groupName: '不含住宿' }, false, ['分组：不含住宿']],
  ['the insurance', { hasInsurance: false }, true, ['保险：不再赠送，请自行投保']],
  ['the refund', refund(48, 30), false, ['退款：05月29日09:00前 100%，05月31日09:00前 30%']],
  ['the price', { price: 9900 }, false, ['票价：¥99.00']],
  ['the price, which an order keeps', { price: 9900 }, true, []],
])('names what has changed: %s', (_, changes, hasOrder, lines) => {
  const shown = { summary } as PlaceOrderData;
  const order = hasOrder ? { totalPrice: 6000, ticketCount: 1 } : undefined;
  const current = { summary: { ...summary, ...changes }, order } as PlaceOrderData;
  // Lies after 19 May 09:00, which is 48 hours before the moved start, so the row for the day
  // expects no 100% tier, just 50% until the start.
  const now = new Date(2026, 4, 20, 9);
  expect(describeNewTerms(shown, current, now)).toBe(lines.join('\n'));
});
