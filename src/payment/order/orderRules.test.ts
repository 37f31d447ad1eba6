/*
 * Runs the order page's rules through tables of small changes to one default campaign, which is
 * open, has nine free places and costs 1990 fen. `buildData` and `buildChoices` fill in what a row
 * leaves out, so a row shows just the fields that matter to its case. Cases that depend on time
 * share one fixed `now`.
 */
import { create } from '@bufbuild/protobuf';
import { timestampFromDate } from '@bufbuild/protobuf/wkt';
import { expect, it } from 'vitest';
import { CampaignStatus } from '#/proto/gen/peltra/campaign_pb';
import { IdentityInfoSchema } from '#/proto/gen/peltra/identity_pb';
import { QuestionnaireSchema } from '#/proto/gen/questionnaire_pb';
import { OrderStatus } from '../shared/orderStatus';
import type { PlacedOrder } from '../shared/placedOrder';
import {
  chooseWallet,
  computeAmount,
  countTickets,
  describeConfirmButton,
  findMaxTicketCount,
  findMissing,
  type OrderChoices,
} from './orderRules';
import type { OrderCampaignSummary, PlaceOrderData } from './placeOrderData';

type Changes = Partial<Omit<PlaceOrderData, 'summary' | 'order'>> & {
  summary?: Partial<OrderCampaignSummary>;
  order?: Partial<PlacedOrder>;
};

/**
 * The total is deliberately distinct from 3 × 1990 = 5970, so a result shows whether it came from
 * the order or was computed from the price.
 */
const placed: PlacedOrder = {
  id: '77',
  status: OrderStatus.create,
  ticketCount: 3,
  totalPrice: 60_000,
  participantId: 'me',
};

/**
 * `summary` and `order` are taken out first to be merged field by field; the other changes replace
 * defaults at the end. `order: {}` still gives a placed order, because an empty object is truthy,
 * while leaving it out gives undefined, the state before ordering.
 */
const buildData = ({ summary, order, ...changes }: Changes): PlaceOrderData => ({
  summary: {
    postId: 'post',
    campaignId: 'group',
    kind: 1,
    coverUrl: undefined,
    title: '',
    groupName: '',
    placeName: '',
    organiserName: '',
    price: 1990,
    ticketCountLimit: 0,
    allowOverbook: false,
    status: CampaignStatus.ONGOING,
    startJoinTime: undefined,
    joinDeadline: undefined,
    startTime: undefined,
    endTime: undefined,
    quitDeadline: undefined,
    refundPolicy: undefined,
    hasInsurance: false,
    requireInsurance: false,
    questionnaireId: '',
    requireQuestionnaire: false,
    requireConsent: false,
    ...summary,
  },
  remainCount: 9,
  remainOverbookCount: 0,
  isWaiting: false,
  order: order && { ...placed, ...order },
  knownOrderIds: [],
  ...changes,
});

const buildChoices = (changes: Partial<OrderChoices> = {}): OrderChoices => ({
  ticketCount: 1,
  payMethod: 'wechat',
  hasConsented: false,
  identities: [],
  ...changes,
});

/**
 * With 0 free places and 5 waiting ones, a result shows which count a rule reads: the maximum
 * without a limit reads the free ones, the button reads the waiting ones and stays payable.
 */
const waiting: Changes = { isWaiting: true, remainCount: 0, remainOverbookCount: 5 };

// With two places left and three tickets chosen, the count is min(3, 2) = 2 and the amount 2 ×
// 1990 = 3980. With no place the maximum is 0, but the count is raised to 1. An order overrides
// the choice: 3 tickets and 60,000, although 1 was chosen.
it.each<[string, Changes, number, max: number, count: number, amount: number]>([
  ['places for all', {}, 3, 9, 3, 5970],
  ['a limit for each person', { summary: { ticketCountLimit: 2 } }, 2, 2, 2, 3980],
  ['places that have gone since', { remainCount: 2 }, 3, 2, 2, 3980],
  ['no place', { remainCount: 0 }, 1, 0, 1, 1990],
  ['the waiting list', waiting, 3, 0, 1, 1990],
  ['a limit there', { ...waiting, summary: { ticketCountLimit: 2 } }, 3, 2, 2, 3980],
  ['an order with its own price', { order: {} }, 1, 9, 3, 60_000],
])('counts tickets and money with %s', (_, changes, ticketCount, max, count, amount) => {
  const data = buildData(changes);
  const choices = buildChoices({ ticketCount });
  expect(findMaxTicketCount(data)).toBe(max);
  expect(countTickets(data, choices)).toBe(count);
  expect(computeAmount(data, choices)).toBe(amount);
});

const now = new Date(2026, 4, 20, 9);
const inHours = (hours: number) => timestampFromDate(new Date(now.getTime() + hours * 3_600_000));

// A NaN amount isn't payable, so the button does nothing, while a price of 0 can still be
// confirmed. A full campaign stops a new order but not one already placed. The statuses 500 and
// 12_345 fall to the default branch.
it.each<[Changes, string, string]>([
  [{}, '确认支付 ¥19.90', 'pay'],
  [{ summary: { price: 0 } }, '确认支付 ¥0.00', 'pay'],
  [{ summary: { price: Number.NaN } }, '确认支付 ¥--', 'none'],
  [{ order: { totalPrice: Number.NaN } }, '确认支付 ¥--', 'none'],
  [waiting, '确认支付 ¥19.90', 'pay'],
  [{ ...waiting, remainOverbookCount: 0 }, '已满座', 'none'],
  [{ remainCount: 0 }, '已满座', 'none'],
  [{ remainCount: 0, order: {} }, '确认支付 ¥600.00', 'pay'],
  [{ order: { status: OrderStatus.pay } }, '已支付，查看车票', 'finish'],
  [{ order: { status: OrderStatus.cancel } }, '订单已关闭，重新报名', 'startOver'],
  [{ order: { status: OrderStatus.close } }, '订单已关闭，重新报名', 'startOver'],
  [{ order: { status: 500 } }, '处理中', 'none'],
  [{ order: { status: 12_345 } }, '处理中', 'none'],
])('with %j the button says %s', (changes, label, action) => {
  expect(describeConfirmButton(buildData(changes), buildChoices(), now)).toEqual({ label, action });
});

/**
 * The end must lie ahead here: a past end is checked before the status and would give 已结束 instead
 * of 已取消.
 */
const calledOff = { status: CampaignStatus.ENDED, endTime: inHours(30) };
const cancelled = { status: OrderStatus.cancel };

// Equality counts as past, so a deadline or start at exactly `now` already closes sign-up. An
// unpaid order outlives the sign-up deadline but not the start.
it.each<[string, string, Changes]>([
  ['a campaign that was called off', '活动已取消', { summary: calledOff }],
  ['one with an old order', '活动已取消', { summary: calledOff, order: cancelled }],
  ['one that is over', '活动已结束', { summary: { ...calledOff, endTime: inHours(-1) } }],
  ['one that has begun', '活动已开始', { summary: { startTime: inHours(-1) } }],
  ['a day too early', '报名未开始', { summary: { startJoinTime: inHours(24) } }],
  ['the deadline', '报名已截止', { summary: { joinDeadline: inHours(0) } }],
  [
    'an order made before it',
    '确认支付 ¥600.00',
    { summary: { joinDeadline: inHours(0) }, order: {} },
  ],
  [
    'an order that is unpaid at the start',
    '活动已开始',
    { summary: { startTime: inHours(0) }, order: {} },
  ],
  ['three hours before the start', '确认支付 ¥19.90', { summary: { startTime: inHours(3) } }],
  ['the waiting list then', '候补已截止', { ...waiting, summary: { startTime: inHours(3) } }],
])('says for %s: %s', (_, label, changes) => {
  const state = describeConfirmButton(buildData(changes), buildChoices(), now);
  expect(state).toEqual({ label, action: label.startsWith('确认') ? 'pay' : 'none' });
});

const people = (...ids: string[]) => ids.map((id) => create(IdentityInfoSchema, { id }));
const insured = { hasInsurance: true, requireInsurance: true };
const asking = { questionnaireId: 'q', requireQuestionnaire: true };
const consent = '由于本活动特殊性，勾选后授权主理人查看手机号';

// Rows with several unmet needs pin the order of the checks: consent, then people, then
// questionnaire. Consent is asked for even with an order; the other checks are skipped then, and
// also for another `kind`. Optional insurance still limits the people: 3 for 2 tickets is refused.
it.each<[string | undefined, Changes, Partial<OrderChoices>]>([
  [undefined, {}, {}],
  [consent, { summary: { requireConsent: true, ...insured } }, {}],
  [consent, { summary: { requireConsent: true }, order: {} }, {}],
  [undefined, { summary: { requireConsent: true } }, { hasConsented: true }],
  ['请先选择报名人', { summary: { ...insured, ...asking } }, {}],
  ['报名人数必须等于票数', { summary: insured }, { ticketCount: 2, identities: people('a') }],
  [undefined, { summary: insured }, { ticketCount: 2, identities: people('a', 'b') }],
  [
    '选择人数不能大于票数',
    { summary: { hasInsurance: true } },
    { ticketCount: 2, identities: people('a', 'b', 'c') },
  ],
  ['请先填写问卷', { summary: asking }, {}],
  [undefined, { summary: asking }, { questionnaire: create(QuestionnaireSchema, { id: 'q' }) }],
  [undefined, { summary: { questionnaireId: 'q' } }, {}],
  [undefined, { summary: { ...insured, ...asking, kind: 3 } }, {}],
  [undefined, { summary: { ...insured, ...asking }, order: {} }, {}],
  // Required, but not offered: the page must not ask for them.
  [undefined, { summary: { requireInsurance: true, requireQuestionnaire: true } }, {}],
])('says %s for %j', (missing, changes, choices) => {
  expect(findMissing(buildData(changes), buildChoices(choices))).toBe(missing);
});

it.each<[boolean, Partial<OrderCampaignSummary>, Partial<PlacedOrder>]>([
  [true, { hasInsurance: true }, {}],
  [false, { hasInsurance: true, requireInsurance: true }, {}],
  [false, {}, {}],
  [false, { hasInsurance: true }, { totalPrice: 0 }],
])('leads to the ticket in the wallet: %s with %j', (isLed, summary, order) => {
  const ticket = { campaignID: 'group', participantId: 'me' };
  // Spreading `false` adds no property, so the rows marked false expect the first field alone.
  expect(chooseWallet(buildData({ summary, order }))).toEqual({
    isArchivedTickets: false,
    ...(isLed && ticket),
  });
});
