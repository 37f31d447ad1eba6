/*
 * Runs the join button's decision over a table of campaigns, groups and the person's sign-ups, at
 * midnight on 10 May 2026. Several rows satisfy more than one condition at once, so the table also
 * fixes which condition wins. The groups are built once and shared by the rows, so a case must not
 * change them.
 */
import { create, type MessageInitShape } from '@bufbuild/protobuf';
import { timestampFromDate } from '@bufbuild/protobuf/wkt';
import { expect, it } from 'vitest';
import { CampaignSchema, CampaignStatus } from '#/proto/gen/peltra/campaign_pb';
import { ListCampaignDetailsResponse_DetailSchema } from '#/proto/gen/peltra/campaign_reading_pb';
import { ParticipantStatusSchema } from '#/proto/gen/peltra/order_pb';
import type { CampaignGroup } from '../../shared/campaignQueries';
import { computeJoinButtonState } from './joinButtonState';

const on = (day: number) => timestampFromDate(new Date(2026, 4, day));
const now = new Date(2026, 4, 10);

/**
 * `deadline` and `opening` are days in May. With the defaults, sign-up opened on the 1st and
 * closes on the 11th, so the group is open.
 */
function groupOf(
  remainCount: number,
  allowOverbook = false,
  deadline = 11,
  opening = 1,
): CampaignGroup {
  const campaignInfo = create(CampaignSchema, {
    allowOverbook,
    startJoinTime: on(opening),
    joinDeadline: on(deadline),
  });
  const places = { remainCount, remainOverbookCount: 1 };
  const group = create(ListCampaignDetailsResponse_DetailSchema, places);
  return Object.assign(group, { campaignInfo });
}

const free = groupOf(3);
const full = groupOf(0);
const waiting = groupOf(0, true);
/**
 * It starts three hours after `now`, when its waiting list has already ended, although a place on
 * the list is left.
 */
const waitedTooLong = groupOf(0, true);
waitedTooLong.campaignInfo.startTime = timestampFromDate(new Date(2026, 4, 10, 3));
/**
 * Waiting is allowed, but the list itself is full.
 */
const allWaiting = groupOf(0, true);
allWaiting.remainOverbookCount = 0;
/**
 * Its three free places must not matter, since the deadline was yesterday.
 */
const closed = groupOf(3, false, 9);
const toCome = groupOf(3, false, 12, 11);
const paid = { isPaid: true };
const unpaid = { isPaid: false, orderId: 'order 2' };
/**
 * Insurance can be claimed only while it is available and `insuranceInfo` is unset, so `insured`
 * differs by nothing but an empty info object.
 */
const uninsured = { isPaid: true, isInsuranceAvailable: true };
const insured = { ...uninsured, insuranceInfo: {} };

type CampaignFields = MessageInitShape<typeof CampaignSchema>;
type StatusFields = MessageInitShape<typeof ParticipantStatusSchema>;

// Columns: label, action, campaign fields, groups, sign-ups. For example, a blocked campaign wins
// over an unpaid order, and claiming insurance wins over paying. Someone who has paid can still
// buy again while another place is free.
it.each<[string, string, CampaignFields, CampaignGroup[], StatusFields[]]>([
  ['报名未开始', 'none', { startJoinTime: on(11) }, [toCome], []],
  ['报名未开始', 'none', { startJoinTime: on(11) }, [], []],
  ['报名未开始', 'none', { startJoinTime: on(11), endTime: on(9) }, [toCome], [unpaid]],
  ['活动已取消', 'none', { status: CampaignStatus.ENDED }, [], []],
  ['活动已取消', 'none', { status: CampaignStatus.BLOCKED }, [free], [unpaid]],
  ['活动已结束', 'none', { endTime: on(9), finish: true }, [free], []],
  ['活动进行中', 'none', { finish: true }, [closed], [uninsured]],
  ['报名已截止', 'none', {}, [], []],
  ['报名已截止', 'none', {}, [closed, closed], [unpaid]],
  ['领取保障', 'applyInsurance', {}, [closed, free], [unpaid, uninsured]],
  ['去支付', 'pay', {}, [free], [insured, unpaid]],
  ['上车', 'buy', {}, [waiting, free], [paid]],
  ['候补等位', 'overbook', {}, [full, waiting], [paid]],
  // Each group has its own times.
  ['上车', 'buy', { startJoinTime: on(11) }, [toCome, free], []],
  ['上车', 'buy', {}, [closed, free, toCome], []],
  ['报名未开始', 'none', {}, [closed, toCome], [paid]],
  ['领取保障', 'applyInsurance', {}, [closed, toCome], [uninsured]],
  ['已满座', 'none', {}, [closed, full, toCome], []],
  ['已上车', 'none', {}, [full], [insured]],
  ['已满座', 'none', {}, [full], []],
  ['已满座', 'none', {}, [full], [{ ...paid, isOverbook: true }]],
  ['已满座', 'none', {}, [waitedTooLong], []],
  ['已满座', 'none', {}, [allWaiting], []],
])('%s (%s)', (label, action, fields, groups, statuses) => {
  // The base campaign is ongoing and lasts until 20 May. `fields` comes last, so a row can replace
  // any of these values.
  const campaign = create(CampaignSchema, {
    status: CampaignStatus.ONGOING,
    startJoinTime: on(1),
    endTime: on(20),
    ...fields,
  });
  const items = statuses.map((status) => create(ParticipantStatusSchema, status));
  const state = computeJoinButtonState({ campaign, groups }, items, now);
  expect(state).toMatchObject({ label, action });
  // The check narrows the type, as only `pay` carries an order. In that row the unpaid sign-up
  // comes second, so the paid one before it must be skipped.
  if (state.action === 'pay') expect(state.unpaid.orderId).toBe('order 2');
});
