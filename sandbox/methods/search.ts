/*
 * Finds campaigns and clubs by keyword in the sandbox's database. Both searches filter with the
 * same word matching, sort what is left and describe it for the app with helpers shared with the
 * campaign and club methods. Campaigns are matched on several texts, clubs on their name alone.
 */
import { PeltraService } from '#/proto/gen/peltra/peltra_pb';
import type { Call } from '../call.ts';
import { implement } from '../rpc.ts';
import { isListed, isOver } from '../rules/campaigns.ts';
import { activities } from '../world/activities.ts';
import type { Post } from '../world/campaigns.ts';
import { positionInTime } from './campaignState.ts';
import { describeCard } from './campaigns.ts';
import { countMembers, describeIndicators, findClub, typeOf } from './clubs.ts';
import { plansCampaign } from './joinedClubs.ts';
import { sortByPosition } from './paging.ts';

/** All words must occur in the texts. Ignores upper and lower case. */
function matches(keyword: string, texts: readonly string[]): boolean {
  // Splitting " a  b" leaves empty strings at the edges, which the filter drops. A blank keyword
  // thus has no words, and the length check below makes it match nothing. Without that check,
  // every() on an empty list would be true and match everything.
  const words = keyword.toLowerCase().split(/\s+/).filter(Boolean);
  const text = texts.join('\n').toLowerCase();
  return words.length > 0 && words.every((word) => text.includes(word));
}

/**
 * The words of a keyword may be spread over these texts: one can be in the title and another in
 * the club's name or in a tag.
 */
function textsOf({ title, place, tagIds, clubId }: Post, call: Call): string[] {
  const tags = activities.filter(({ tagId }) => tagIds.includes(tagId)).map(({ name }) => name);
  return [title, place.name, place.address, findClub(clubId, call).name, ...tags];
}

export const searchMethods = implement(PeltraService, {
  searchPost({ cityCode, keyword }, call) {
    // Without a cityCode, posts of all cities are searched. The texts are gathered last, only for
    // posts that passed the cheaper checks.
    const posts = call.database.posts.filter(
      (post) =>
        isListed(post) &&
        !isOver(post) &&
        (!cityCode || post.cityCode === cityCode) &&
        matches(keyword, textsOf(post, call)),
    );
    return {
      items: sortByPosition(posts, positionInTime).map((post) => ({
        ...describeCard(post, call),
        clubParticipantCount: findClub(post.clubId, call).participantCount,
      })),
    };
  },

  searchClub({ name }, call) {
    const { clubs, skins } = call.database;
    const found = clubs.filter((club) => !club.presetFor && matches(name, [club.name]));
    // The count is negated to put the clubs with the most participants first.
    return {
      items: sortByPosition(found, ({ participantCount }) => [-participantCount]).map((club) => ({
        club: { id: club.id, name: club.name, avatarUrl: call.link(club.logo), sign: club.sign },
        memberCount: countMembers(club, call),
        hasOngoingCampaign: plansCampaign(club, call),
        indicators: describeIndicators(club, call),
        clubType: typeOf(club),
        skinId: skins.find(({ clubId }) => clubId === club.id)?.id,
      })),
    };
  },
});
