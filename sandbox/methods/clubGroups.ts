/*
 * Manages the groups into which a club sorts its members. The methods take the club from
 * `call.clubId` or `actorFor(call)`, not from the request, and hand changes to the rules module.
 * The lists are put together here: a card with a few names for each group, and a member list that
 * serves both for viewing a group and for picking people to add.
 */
import { PeltraService } from '#/proto/gen/peltra/peltra_pb';
import type { Call } from '../call.ts';
import { implement } from '../rpc.ts';
import {
  addToGroup,
  checkManages,
  createGroup,
  deleteGroup,
  findGroup,
  listGroupMembers,
  removeFromGroup,
  renameGroup,
} from '../rules/clubs.ts';
import type { ClubMemberGroup } from '../world/clubs.ts';
import { countVisits, latestMemberFirst, listMembers } from './clubMembers.ts';
import { actorFor } from './clubs.ts';
import { pageOf } from './paging.ts';
import { nicknameOf } from './participatedRecords.ts';
import { describePerson } from './profiles.ts';

/** The number of names on the card of a group. */
const namesShown = 3;

const describeGroup = ({ id, name }: ClubMemberGroup) => ({ groupId: id, name });

/**
 * The text names the first three members and marks that there are more. Five members give three
 * names and the ending, while exactly three give the names alone. `memberCount` is the full number
 * either way.
 */
function describeGroupCard(group: ClubMemberGroup, call: Call) {
  const members = listGroupMembers(call.database, group.id);
  const names = members.slice(0, namesShown).map(({ personId }) => nicknameOf(personId, call));
  return {
    group: describeGroup(group),
    memberCount: members.length,
    content: names.join('、') + (members.length > namesShown ? '等' : ''),
  };
}

/**
 * Negated, so that the newest group comes first.
 */
const latestFirst = ({ createdAt }: ClubMemberGroup) => [-createdAt];

export const clubGroupMethods = implement(PeltraService, {
  listClubMemberGroups({ pagination }, call) {
    // The filter below reads the database directly, so the right to manage has to be checked here,
    // before any group is read.
    checkManages(call.database, actorFor(call));
    const groups = call.database.clubGroups.filter(({ clubId }) => clubId === call.clubId);
    const { page, nextCursor } = pageOf(groups, pagination, latestFirst);
    return {
      items: page.map((group) => describeGroupCard(group, call)),
      totalCount: groups.length,
      nextCursor,
    };
  },

  createClubMemberGroup({ name }, call) {
    const group = createGroup(call.database, actorFor(call), name, Date.now());
    return { group: describeGroup(group) };
  },

  updateClubMemberGroup({ groupId, name }, call) {
    return { group: describeGroup(renameGroup(call.database, actorFor(call), groupId, name)) };
  },

  deleteClubMemberGroup({ groupId }, call) {
    deleteGroup(call.database, actorFor(call), groupId);
    return {};
  },

  /** With `groupId`, the members of that group. With `targetGroupId`, all members of the club, to be added to it. */
  listMembersOfClubMemberGroup({ groupId, targetGroupId, pagination }, call) {
    // `groupId` wins when both are given. The resolved `id` is also what `inGroup` is tested
    // against, so while people are picked for a target group, those already in it are marked.
    const { id } = findGroup(call.database, actorFor(call), groupId || targetGroupId);
    const members = groupId ? listGroupMembers(call.database, id) : listMembers(call.clubId, call);
    const { page, nextCursor } = pageOf(members, pagination, latestMemberFirst);
    // Counted once for the whole club, so that each row below needs just a lookup. Members without
    // an entry get 0.
    const visits = countVisits(call.clubId, call);
    return {
      items: page.flatMap(({ personId, groupIds }) => {
        const person = call.database.people.get(personId);
        // A member without a person record is left out of the page but still counted in
        // `totalCount`.
        if (!person) return [];
        return {
          user: describePerson(person, call),
          participantCount: visits.get(personId) ?? 0,
          groups: groupIds.flatMap((one) => {
            const group = call.database.clubGroups.get(one);
            // Ids of groups that no longer exist are skipped, as the empty array vanishes in
            // `flatMap`.
            return group ? describeGroup(group) : [];
          }),
          inGroup: groupIds.includes(id),
        };
      }),
      nextCursor,
      totalCount: members.length,
    };
  },

  addUsersToClubMemberGroup({ groupId, userIds }, call) {
    addToGroup(call.database, actorFor(call), groupId, userIds);
    return {};
  },

  removeUserFromClubMemberGroup({ groupId, userId }, call) {
    removeFromGroup(call.database, actorFor(call), groupId, userId);
    return {};
  },
});
