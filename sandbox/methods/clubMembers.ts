/*
 * Serves the calls with which a club's managers work on its members and applications. Members and
 * applicants share one collection and are told apart by `state` and `appliedAt`. The list goes
 * through a permission check, a filter, paging and only then the description of each person, with
 * visit counts taken from tickets. The changing calls hand the caller, as an actor, to the club
 * rules, which do the work.
 */
import { ClubMemberState } from '#/proto/gen/peltra/club_member_pb';
import { PeltraService } from '#/proto/gen/peltra/peltra_pb';
import type { Call } from '../call.ts';
import { implement } from '../rpc.ts';
import { isActive, isPaidFor } from '../rules/campaigns.ts';
import { answerApplication, checkManages, remark, removeMember } from '../rules/clubs.ts';
import type { ClubMember } from '../world/clubs.ts';
import { toTimestamp } from '../world/time.ts';
import { actorFor } from './clubs.ts';
import { pageOf } from './paging.ts';
import { describePerson } from './profiles.ts';

const { APPLYING, JOINED, REJECTED } = ClubMemberState;

/**
 * Negating the time turns a later change into a smaller number: 100 and 200 become -100 and -200,
 * so ascending order puts the newest first.
 */
export const latestMemberFirst = ({ changedAt }: ClubMember) => [-changedAt];
export const latestApplicationFirst = ({ appliedAt }: ClubMember) => [-appliedAt];

/** Includes answered applications, until the member leaves. */
export const isApplication = ({ appliedAt, state }: ClubMember) =>
  appliedAt > 0 && [APPLYING, JOINED, REJECTED].includes(state);

export const listMembers = (clubId: string, { database }: Call): ClubMember[] =>
  database.clubMembers.filter((member) => member.clubId === clubId && member.state === JOINED);

/** The number of visits to the club's campaigns, by person. */
export function countVisits(clubId: string, { database }: Call): Map<string, number> {
  // A ticket names only its campaign, so the way to the club leads over the campaign's post.
  const postIds = new Set(
    database.posts.filter((one) => one.clubId === clubId).map(({ id }) => id),
  );
  const counts = new Map<string, number>();
  for (const ticket of database.tickets.all()) {
    const { postId = '' } = database.campaigns.get(ticket.campaignId) ?? {};
    // The set lookup comes first because it is cheap and drops tickets of other clubs before their
    // payment is looked up.
    if (!postIds.has(postId) || !isActive(ticket) || !isPaidFor(ticket, database)) continue;
    // Counts tickets, not days or campaigns: a person with three tickets, one of them inactive,
    // gets at most 2.
    counts.set(ticket.holderId, (counts.get(ticket.holderId) ?? 0) + 1);
  }
  return counts;
}

export const clubMemberMethods = implement(PeltraService, {
  /** The list of applications includes answered ones, the count only open ones. */
  listMembersOfClub({ clubId, applying, pagination }, call) {
    checkManages(call.database, actorFor(call, clubId));
    const members = applying
      ? call.database.clubMembers.filter((one) => one.clubId === clubId && isApplication(one))
      : listMembers(clubId, call);
    // The sort key has to fit the chosen list, and `createdAt` below shows the same time that the
    // list is sorted by.
    const { page, nextCursor } = pageOf(
      members,
      pagination,
      applying ? latestApplicationFirst : latestMemberFirst,
    );
    const visits = countVisits(clubId, call);
    return {
      items: page.flatMap((member) => {
        // A member without a person record is left out after paging, so a page can be shorter than
        // asked while `totalCount` still includes that member.
        const person = call.database.people.get(member.personId);
        if (!person) return [];
        return {
          user: describePerson(person, call),
          clubMemberId: member.id,
          state: member.state,
          applyReason: member.reason,
          rejectReason: member.rejectReason,
          remark: member.remark,
          participantCount: visits.get(member.personId) ?? 0,
          createdAt: toTimestamp(applying ? member.appliedAt : member.changedAt),
        };
      }),
      nextCursor,
      totalCount: applying
        ? members.filter(({ state }) => state === APPLYING).length
        : members.length,
    };
  },

  clubApproveUserJoin({ clubMemberId, agree, reason }, call) {
    const answer = { memberId: clubMemberId, isAgreed: agree, reason };
    const { state } = answerApplication(call.database, actorFor(call), answer, Date.now());
    return { currentState: state };
  },

  // The field is renamed to `text` because its own name would hide the imported `remark` function.
  upsertClubMemberRemark({ clubMemberId, remark: text }, call) {
    remark(call.database, actorFor(call), clubMemberId, text);
    return {};
  },

  clubKickedUser({ userId }, call) {
    removeMember(call.database, actorFor(call), userId, Date.now());
    return {};
  },
});
