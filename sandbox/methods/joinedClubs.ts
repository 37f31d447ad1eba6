/*
 * Answers for a person which clubs they are in or have applied to, and lets them join or leave.
 * Joining and leaving are left to the club rules, while the lists and counts here are filtered
 * straight from the stored memberships. One record serves as both application and membership, and
 * its state decides in which list it appears. Listing one's applications also marks their answers
 * as read, which affects the unread count.
 */
import { ClubMemberState } from '#/proto/gen/peltra/club_member_pb';
import { PeltraService } from '#/proto/gen/peltra/peltra_pb';
import type { Call } from '../call.ts';
import { implement } from '../rpc.ts';
import { hasBegun, isListed } from '../rules/campaigns.ts';
import { findMember, join, quit, readAnswers } from '../rules/clubs.ts';
import type { Club } from '../world/clubs.ts';
import { toTimestamp } from '../world/time.ts';
import { isApplication, latestApplicationFirst, latestMemberFirst } from './clubMembers.ts';
import { countMembers, findBossId, findClub } from './clubs.ts';
import { pageOf } from './paging.ts';

const { JOINED } = ClubMemberState;

/** Whether the club has a campaign that people can join. */
export const plansCampaign = (club: Club, { database }: Call): boolean =>
  database.posts.find((post) => post.clubId === club.id && isListed(post) && !hasBegun(post)) !==
  undefined;

export const joinedClubMethods = implement(PeltraService, {
  getJoinClubState({ clubId }, call) {
    // The result isn't used. The call is here so that an unknown club fails instead of looking
    // like one that the person hasn't joined.
    findClub(clubId, call);
    // Without a membership the state is undefined and joined is false. An application that is
    // still open has a state, but joined is false for it too.
    const { state } = findMember(call.database, clubId, call.person.id) ?? {};
    return { joined: state === JOINED, state };
  },

  userJoinClub({ clubId, reason }, call) {
    const application = { clubId, personId: call.person.id, reason };
    const { joinNumber } = join(call.database, application, Date.now());
    return { memberIndex: joinNumber };
  },

  userQuitClub({ clubId }, call) {
    quit(call.database, clubId, call.person.id, Date.now());
    return {};
  },

  /** Applications are listed only for the person who made them, which marks the answers as read. */
  listClubsOfMember({ userId, applicationRecord, pagination }, call) {
    // A request for applications ignores userId, so nobody can read another person's applications
    // or mark their answers as read. Otherwise an empty userId means the caller.
    const personId = applicationRecord ? call.person.id : userId || call.person.id;
    const memberships = call.database.clubMembers.filter(
      (one) =>
        one.personId === personId &&
        (applicationRecord ? isApplication(one) : one.state === JOINED),
    );
    // Gets no page, so answers on later pages count as read as well.
    if (applicationRecord) readAnswers(call.database, personId);
    const { page, nextCursor } = pageOf(
      memberships,
      pagination,
      applicationRecord ? latestApplicationFirst : latestMemberFirst,
    );
    return {
      items: page.map((membership) => {
        const club = findClub(membership.clubId, call);
        // The list of joined clubs can be about another person, so it leaves both reasons empty.
        // Its date is the last change of the membership, not the application.
        return {
          clubId: club.id,
          ownerUserId: findBossId(club, call),
          clubName: club.name,
          clubAvatar: call.link(club.logo),
          clubIntro: club.sign,
          memberCount: countMembers(club, call),
          state: membership.state,
          applyReason: applicationRecord ? membership.reason : '',
          rejectReason: applicationRecord ? membership.rejectReason : '',
          hasOngoingCampaign: plansCampaign(club, call),
          createdAt: toTimestamp(applicationRecord ? membership.appliedAt : membership.changedAt),
        };
      }),
      nextCursor,
      totalCount: memberships.length,
    };
  },

  getUserJoinedClubCount({ userId }, { database, person }) {
    const personId = userId || person.id;
    return {
      joinedClubCount: database.clubMembers.filter(
        (member) => member.personId === personId && member.state === JOINED,
      ).length,
    };
  },

  /** The number of answered applications that the person hasn't seen yet. */
  getUnreadClubMemberMessageNum(_, { database, person }) {
    const unread = database.clubMembers.filter(
      ({ personId, isAnswerUnread }) => personId === person.id && isAnswerUnread,
    );
    return { num: unread.length };
  },
});
