/*
 * Checks the computed card state with a table of cases against a fixed time. Each case overrides
 * parts of a default feed, which is a received, paid ticket of the user's own for a campaign that
 * ends in 30 hours. The result is flattened into one line of words, so that a case compares the
 * whole card at once, including what must be absent.
 */
import { create, type MessageInitShape } from '@bufbuild/protobuf';
import { timestampFromDate } from '@bufbuild/protobuf/wkt';
import { expect, it } from 'vitest';
import { CampaignSchema } from '#/proto/gen/peltra/campaign_pb';
import {
  type Bundle,
  Bundle_State,
  BundleSchema,
  TicketFeedSchema,
  TicketInfo_State,
  TicketInfoSchema,
} from '#/proto/gen/peltra/ticket_pb';
import { computeTicketCardState } from './ticketCardState';

/**
 * Holds only what differs from the default feed. An empty case is therefore a coming ticket that
 * can be checked in and passed on.
 */
interface Case {
  ticket?: MessageInitShape<typeof TicketInfoSchema>;
  bundle?: Partial<Pick<Bundle, 'state' | 'isOverbook' | 'count' | 'received' | 'refund'>>;
  campaign?: MessageInitShape<typeof CampaignSchema>;
  /**
   * The name on the policy. If left out, it becomes an empty string, as it is before the insurance
   * answer has loaded.
   */
  insured?: string;
}

/**
 * Months count from zero, so 4 is May. The tests pass this time in and don't depend on the real
 * clock.
 */
const now = new Date(2026, 4, 20, 9);
/**
 * Negative hours give a time in the past.
 */
const inHours = (hours: number) => timestampFromDate(new Date(now.getTime() + hours * 3_600_000));

const unpaid = { state: Bundle_State.WAIT_PAY };
const waiting = { isOverbook: true };
/**
 * `finish` marks a campaign that has begun, not one that is over. Only the end time tells these
 * apart: 2 hours ahead gives the stamp 'staring', 2 hours ago gives 'ended'.
 */
const underWay = { finish: true, endTime: inHours(2) };
const ended = { finish: true, endTime: inHours(-2) };
/**
 * One hour beyond the day that a ticket stays valid after the end, so it counts as used without
 * having been checked in.
 */
const expired = { finish: true, endTime: inHours(-25) };
const used = { state: TicketInfo_State.USED };
const refunding = { state: TicketInfo_State.REFUNDING };
/**
 * The receiver stays 'me', so buyer and receiver differ and the ticket counts as not the user's
 * own.
 */
const gift = { buyerId: 'friend' };
/**
 * A policy number alone makes a ticket insured, even if the name is still empty.
 */
const policy = { participant: { insuranceInfo: { policyNo: 'P1' } } };
const questions = { campaign: { questionnaireId: 'q' } };
const insured = { hasInsurance: true };

/** In this order: stamp, button, note, passing on, insurance, menu. */
it.each<[string, Case, string]>([
  ['coming', {}, 'wait-start checkIn passOn uninsured [contactOrganiser quit]'],
  ['under way', { campaign: underWay }, 'staring checkIn uninsured [contactOrganiser quit]'],
  ['ended', { campaign: ended }, 'ended checkIn uninsured [contactOrganiser quit]'],
  ['used', { ticket: used }, 'used uninsured []'],
  ['long over', { campaign: expired }, 'used uninsured []'],
  ['unpaid', { bundle: unpaid }, 'wait-pay pay [cancelOrder]'],
  ['waiting', { bundle: waiting }, 'waiting place uninsured [contactOrganiser quitWaiting]'],
  ['waiting, unpaid', { bundle: { ...unpaid, ...waiting } }, 'waiting pay [cancelOrder]'],
  ['a gift', { ticket: gift }, 'wait-start checkIn uninsured [giveBack]'],
  ['a used gift', { ticket: { ...gift, ...used } }, 'used uninsured []'],
  ['refund asked', { ticket: refunding }, 'wait-start refund uninsured [contactOrganiser]'],
  [
    'refund asked, long over',
    { ticket: refunding, campaign: expired },
    'ended refund uninsured [contactOrganiser]',
  ],
  [
    'refunded',
    {
      ticket: { state: TicketInfo_State.REFUND, ...questions },
      bundle: { state: Bundle_State.REFUND, refund: 1, received: 0 },
      campaign: insured,
    },
    'refunded []',
  ],
  [
    'partly refunded order',
    { bundle: { state: Bundle_State.PARTIAL_REFUND, count: 2, received: 1, refund: 1 } },
    'wait-start checkIn passOn uninsured [contactOrganiser quit]',
  ],
  [
    'insurance to claim',
    { campaign: insured },
    'wait-start checkIn passOn claimable [contactOrganiser quit]',
  ],
  [
    'insured, with questions',
    { campaign: insured, ticket: { ...policy, ...questions }, insured: '林小满' },
    'wait-start checkIn passOn insured [viewPolicy contactOrganiser quit fillQuestionnaire]',
  ],
  ['used without claiming', { campaign: insured, ticket: used }, 'used uninsured []'],
  [
    'insured and long over',
    { campaign: { ...expired, ...insured }, ticket: policy, insured: '林小满' },
    'used insured [viewPolicy]',
  ],
  [
    'long over, the name on the policy still on its way',
    { campaign: { ...expired, ...insured }, ticket: policy },
    'used insured []',
  ],
  [
    'waiting, with an insurance that comes later',
    { campaign: insured, bundle: waiting },
    'waiting place uninsured [contactOrganiser quitWaiting]',
  ],
  [
    'under way, too late for the insurance',
    { campaign: { ...underWay, ...insured } },
    'staring checkIn uninsured [contactOrganiser quit]',
  ],
])('%s', (_, { ticket, bundle, campaign, insured: insuredName = '' }, expected) => {
  // The fields of the case are spread last, so they win over the defaults. The default end time
  // matters: a campaign without one would count as long over, and nearly every case would become a
  // used ticket.
  const feed = create(TicketFeedSchema, {
    ticket: create(TicketInfoSchema, {
      id: 'ticket',
      buyerId: 'me',
      receiverId: 'me',
      state: TicketInfo_State.RECEIVED,
      ...ticket,
    }),
    bundle: {
      bundle: create(BundleSchema, {
        state: Bundle_State.PAY_SUCCESS,
        count: 1,
        received: 1,
        campaign: { campaign: create(CampaignSchema, { endTime: inHours(30), ...campaign }) },
        ...bundle,
      }),
    },
  });
  const { stamp, mainAction, pending, canPassOn, insurance, menu } = computeTicketCardState(
    feed,
    insuredName,
    now,
  );
  // Drops undefined and false parts, so an absent button or note leaves no gap in the line.
  const shown = [stamp, mainAction, pending, canPassOn && 'passOn', insurance].filter(Boolean);
  // The menu stands in brackets even when it is empty, and its order is compared too.
  expect(`${shown.join(' ')} [${menu.join(' ')}]`).toBe(expected);
});
