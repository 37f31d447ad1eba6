/*
 * Checks the sign-up rules of campaign groups against a fixed clock, 10 May 2026 at 09:00 local
 * time. One helper builds the groups, and its defaults leave sign-up open, so a table row names
 * only the fields that it varies. Texts, refusals and choices are asserted on the same group,
 * which shows that a label agrees with what can really be chosen.
 */
import { create } from '@bufbuild/protobuf';
import { timestampFromDate } from '@bufbuild/protobuf/wkt';
import { expect, it } from 'vitest';
import { CampaignJoinLimit, CampaignSchema } from '#/proto/gen/peltra/campaign_pb';
import { ListCampaignDetailsResponse_DetailSchema } from '#/proto/gen/peltra/campaign_reading_pb';
import { CouldJoinCampaignsResponseSchema } from '#/proto/gen/peltra/order_pb';
import type { CampaignGroup } from '../../shared/campaignQueries';
import {
  canChooseGroup,
  chooseFirstGroup,
  describeJoinLimit,
  describePlaces,
  describeSignUpTime,
  findRefusal,
  listGroupsOnSale,
} from './groupRules';

/**
 * Months count from 0, so 4 is May: `on(11)` is 11 May at 09:00, exactly one day after `now`.
 */
const on = (day: number) => timestampFromDate(new Date(2026, 4, day, 9));
const now = new Date(2026, 4, 10, 9);

/**
 * By default sign-up has no opening time and closes tomorrow, so the group is open. `fields` is
 * spread last and can override this. One waiting place is left, so the waiting list depends on
 * `allowOverbook` and the start time alone.
 */
function groupOf(remainCount: number, fields = {}): CampaignGroup {
  const campaignInfo = create(CampaignSchema, { id: 'a', joinDeadline: on(11), ...fields });
  const places = { remainCount, remainOverbookCount: 1 };
  const group = create(ListCampaignDetailsResponse_DetailSchema, places);
  return Object.assign(group, { campaignInfo });
}

// A waiting list helps a full group 24 hours before the start, but no longer 3 hours before it.
// Free places can still be chosen at 3 hours.
it.each([
  [3, false, 24, true, '剩余3张'],
  [3, true, 3, true, '剩余3张'],
  [0, true, 24, true, '已满座，可候补'],
  [0, true, 3, false, '已售罄，不可候补'],
  [0, false, 24, false, '已售罄，不可候补'],
])('%i places, waiting list %s, %i hours before the start', (...example) => {
  const [remainCount, allowOverbook, hoursLeft, canChoose, text] = example;
  const startTime = timestampFromDate(new Date(now.getTime() + hoursLeft * 3_600_000));
  const group = groupOf(remainCount, { allowOverbook, startTime });
  expect([canChooseGroup(group, now), describePlaces(group, now)]).toEqual([canChoose, text]);
});

// In the first row sign-up opens exactly at `now`, which already counts as open. A closed group
// gives the same text as its places and as its refusal.
it.each([
  ['报名截止时间: 周一 05.11 09:00', '剩余3张', true, { startJoinTime: on(10) }],
  ['报名开始时间: 周一 05.11 09:00', '报名未开始', false, { startJoinTime: on(11) }],
  ['报名截止时间: 周六 05.09 09:00', '报名已截止', false, { joinDeadline: on(9) }],
])('%s: %s', (time, places, canChoose, fields) => {
  const group = groupOf(3, { allowOverbook: true, ...fields });
  expect([describeSignUpTime(group, now), describePlaces(group, now)]).toEqual([time, places]);
  expect(canChooseGroup(group, now)).toBe(canChoose);
  // Open and with free places, so it is the choice whenever `group` is closed.
  const later = groupOf(3, { id: 'later' });
  // An empty answer refuses nobody, so a refusal here can only come from the sign-up times.
  const couldJoin = create(CouldJoinCampaignsResponseSchema);
  expect(chooseFirstGroup([group, later], couldJoin, now)).toBe(canChoose ? group : later);
  expect(findRefusal(group, couldJoin, now)).toBe(canChoose ? undefined : places);
});

it.each([
  ['free places', [0, 3], [true, true], [1]],
  ['a waiting list, if all are full', [0, 0], [true, false], [0]],
  ['all, if none can be chosen', [0, 0], [false, false], [0, 1]],
])('shows the prices of groups with %s', (_, places, waiting, shown) => {
  // Ten days ahead, so that no waiting list has ended yet.
  const startTime = on(20);
  const groups = places.map((count, index) =>
    groupOf(count, { allowOverbook: waiting[index], startTime }),
  );
  expect(listGroupsOnSale(groups, now)).toEqual(shown.map((index) => groups[index]));
});

const { ALL, CLUB_MEMBER, CLUB_MEMBER_GROUPS, TAOBAO_MEMBER } = CampaignJoinLimit;

it.each([
  [ALL, '', undefined],
  [TAOBAO_MEMBER, '', undefined],
  [CLUB_MEMBER, '（限俱乐部成员）', '仅限俱乐部成员报名，请先加入俱乐部'],
  [CLUB_MEMBER_GROUPS, '（限部分俱乐部成员）', '仅限部分俱乐部成员报名'],
])('join limit %i says %s, and refuses strangers with %s', (joinLimit, text, refusal) => {
  const group = groupOf(3, { joinLimit });
  const answer = (...items: { campaignId: string; couldJoin: boolean }[]) =>
    findRefusal(group, create(CouldJoinCampaignsResponseSchema, { items }), now);
  // An answer about another campaign, placed first, shows that answers are matched by id and not
  // by position.
  const other = { campaignId: 'b', couldJoin: false };

  expect(describeJoinLimit(group)).toBe(text);
  // Groups without a club limit give no refusal text, even when the answer is false.
  expect(answer(other, { campaignId: 'a', couldJoin: false })).toBe(refusal);
  expect(answer(other, { campaignId: 'a', couldJoin: true })).toBeUndefined();
  // Without an answer for this group, the person isn't refused.
  expect(answer(other)).toBeUndefined();
});

// `refused` holds the ids that the person may not join. If that rules out both groups, the first
// one is still chosen, while full groups without a waiting list never are.
it.each([
  ['the first', [3, 3], [], 'a'],
  ['the first that the person may join', [3, 3], ['a'], 'b'],
  ['one with a place', [0, 3], [], 'b'],
  ['the first, when the person may join none', [3, 3], ['a', 'b'], 'a'],
  ['none without places', [0, 0], [], undefined],
])('chooses %s', (_, places, refused, chosen) => {
  // The limit is needed: a negative answer only turns into a refusal for a group restricted to
  // club members.
  const groups = places.map((count, index) =>
    groupOf(count, { id: 'ab'[index], joinLimit: CLUB_MEMBER }),
  );
  const items = refused.map((campaignId) => ({ campaignId, couldJoin: false }));
  const couldJoin = create(CouldJoinCampaignsResponseSchema, { items });
  expect(chooseFirstGroup(groups, couldJoin, now)?.campaignInfo.id).toBe(chosen);
});
