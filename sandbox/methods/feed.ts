/*
 * Builds the lists of coming campaigns: recommendations, weekends, the person's clubs and the
 * curated picks. Each list starts from `listComing`, which filters and sorts by time, and then
 * narrows it down without changing the order. Paged lists hand the same sort key to `pageOf`, so
 * that the cursor fits the order. Items are described only after the selection, because each
 * description looks up the club and its members.
 */
import { ADService } from '#/proto/gen/ad_pb';
import { CampaignKind } from '#/proto/gen/peltra/campaign_pb';
import { PeltraService } from '#/proto/gen/peltra/peltra_pb';
import type { Call } from '../call.ts';
import { implement } from '../rpc.ts';
import { hasBegun, isListed, isMember, isOver } from '../rules/campaigns.ts';
import type { Post } from '../world/campaigns.ts';
import { chinaWeekday, days } from '../world/time.ts';
import { positionInTime, startsWithin } from './campaignState.ts';
import { describeCard } from './campaigns.ts';
import { countMembers, findClub } from './clubs.ts';
import { allActivitiesTagId } from './config.ts';
import { pageOf, sortByPosition } from './paging.ts';

/**
 * Listed campaigns that aren't over. They aren't sorted by distance: a position that arrives between two pages would
 * repeat or skip some.
 */
const listComing = ({ database }: Call): Post[] =>
  sortByPosition(
    database.posts.filter((post) => isListed(post) && !isOver(post)),
    positionInTime,
  );

function describeItem(post: Post, call: Call) {
  const club = findClub(post.clubId, call);
  const card = describeCard(post, call);
  return {
    ...card,
    user: card.post.author,
    regionCode: post.cityCode,
    clubMemberCount: countMembers(club, call),
    clubParticipantCount: club.participantCount,
  };
}

/**
 * The weekday counts in China's time: a start on Friday at 17:00 UTC is Saturday at 01:00 there
 * and belongs to the weekend.
 */
const isAtWeekend = ({ startsAt }: Post) => [0, 6].includes(chinaWeekday(startsAt));

export const feedMethods = implement(PeltraService, {
  listRecommendedUsers({ pagination, choice, campaignKind, city, startTimeRange }, call) {
    // A request without a choice gets the tab with all activities.
    const tagId = choice.value ?? allActivitiesTagId;
    // Any other kind fails this test for each post and gives an empty list, not an error.
    const isKnownKind = !campaignKind || campaignKind === CampaignKind.CREATE_TEAM;
    // A filter that isn't set lets everything through, and the ones that are set must all match.
    const posts = listComing(call).filter(
      (post) =>
        isKnownKind &&
        (!city || post.cityCode === city) &&
        (tagId === allActivitiesTagId || post.tagIds.includes(tagId)) &&
        startsWithin(startTimeRange, post),
    );
    const { page, nextCursor } = pageOf(posts, pagination, positionInTime);
    return { userItems: page.map((post) => describeItem(post, call)), nextCursor };
  },

  /** Campaigns on the weekends of the next three weeks, in all cities. */
  listSuperWeekendPosts({ pagination, startTimeRange }, call) {
    // The three weeks run from this moment, not from a Monday. `listComing` still includes
    // campaigns under way, which is why `hasBegun` is checked.
    const posts = listComing(call).filter(
      (post) =>
        isAtWeekend(post) &&
        !hasBegun(post) &&
        post.startsAt < Date.now() + days(21) &&
        startsWithin(startTimeRange, post),
    );
    const { page, nextCursor } = pageOf(posts, pagination, positionInTime);
    return { userItems: page.map((post) => describeItem(post, call)), nextCursor };
  },

  /** The next campaign of each club of the person. The club with the most participants comes first. */
  listRecommendOfMyClubs(_, call) {
    const nextOfClub = new Map<string, Post>();
    for (const post of listComing(call)) {
      const { clubId } = post;
      // The posts come in order of time, so the first one kept for a club is its next: of
      // campaigns on the 5th and the 12th, the 5th stays.
      if (hasBegun(post) || nextOfClub.has(clubId)) continue;
      if (isMember(clubId, call.person.id, call.database)) nextOfClub.set(clubId, post);
    }
    const items = [...nextOfClub.values()].map((post) => ({
      ...describeCard(post, call),
      clubParticipantCount: findClub(post.clubId, call).participantCount,
    }));
    // Clubs with equal counts keep the order of their campaigns, as the sort is stable.
    return { items: items.sort((a, b) => b.clubParticipantCount - a.clubParticipantCount) };
  },
});

export const curatedPostMethods = implement(ADService, {
  /** Only the tab with all activities shows them. */
  listCuratedPost({ cityCode, tagId }, call) {
    // An index of 0 marks a post that isn't curated. The list stays in order of time, and the
    // index is only passed along.
    const posts = listComing(call).filter(
      (post) => post.curatedIndex > 0 && post.cityCode === cityCode,
    );
    return {
      curatePosts: (tagId === allActivitiesTagId ? posts : []).map((post) => ({
        ...describeCard(post, call),
        index: post.curatedIndex,
        clubParticipantCount: findClub(post.clubId, call).participantCount,
      })),
    };
  },
});
