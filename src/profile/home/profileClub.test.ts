/*
 * Checks the club texts and the choice of the club id by tables of cases.
 */
import { expect, it } from 'vitest';
import { UserType } from '#/proto/gen/peltra/person_pb';
import { describeClubActivity, findClubId } from './profileClub';

// Zero visitors are left out beside running campaigns, but are told when there is nothing else to
// say.
it.each([
  [3, 120, false, '3场进行中的活动丨120人来玩过'],
  [3, 0, true, '3场进行中的活动'],
  [0, 120, true, '暂无进行中的活动，快去发布吧~'],
  [0, 120, false, '120人来玩过'],
  [0, 0, false, '0人来玩过'],
])('%d campaigns and %d visitors, own: %s', (campaigns, visitors, isOwn, text) => {
  const club = { unfinishedCampaignCount: campaigns, participantsCount: visitors };
  expect(describeClubActivity(club, isOwn)).toBe(text);
});

// The user id stands in for a missing club id just for the type CLUB.
it.each([
  ['c1', UserType.NORMAL, 'c1'],
  ['', UserType.CLUB, 'u1'],
  ['', UserType.MERCHANT, ''],
  ['', UserType.NORMAL, ''],
])('club %j of a person of type %d is %j', (clubId, userType, found) => {
  expect(findClubId({ id: 'u1', clubId, userType })).toBe(found);
});
