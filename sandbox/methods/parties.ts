/*
 * Serves the group chat that belongs to a post, under ids derived from the post's id. The group
 * doesn't exist until someone joins: `joinParty` checks the right to enter, lets `gather` open the
 * group if needed, and then enters the caller. Reading the party works before that too, with
 * defaults for the missing group. Members are seats in the chat, and a seat's id is what clients
 * send back to remove someone.
 */
import type { MessageInitShape } from '@bufbuild/protobuf';
import {
  type ListAttendeesResponse_ItemSchema,
  PartnerService,
  StatusOfPartner,
} from '#/proto/gen/partner_pb';
import { ApiError, type Call } from '../call.ts';
import { findGroupOf, imIdOf, isMemberOf, listSeats } from '../chat/sides.ts';
import { implement } from '../rpc.ts';
import { listPaidTickets } from '../rules/campaigns.ts';
import { endGroup, enterGroup, leaveGroup, openGroup, removeFromGroup } from '../rules/chat.ts';
import type { Post } from '../world/campaigns.ts';
import { type ChatSeat, groupIdOf } from '../world/chats.ts';
import { listOwnStatuses } from './campaignPeople.ts';
import { findPost, listGroups } from './campaignState.ts';
import { checkIsStaff, findBossId, findClub } from './clubs.ts';
import { pageOf } from './paging.ts';
import { describePerson } from './profiles.ts';

/** A party has the id of its post. */
export const partyMethods = implement(PartnerService, {
  joinParty({ partyId }, call) {
    const { database, person } = call;
    const post = findPost(partyId, call);
    // A post can have several groups, and having joined one of them is enough. Anyone else has to
    // pass the staff check of the post's club.
    const statuses = listGroups(post, call).flatMap((group) => listOwnStatuses(group, post, call));
    if (!statuses.some(({ isJoined }) => isJoined)) checkIsStaff(post.clubId, call);
    // Entering needs an existing group, so this has to come first. Later callers find the group
    // and skip the step.
    if (!database.chats.get(groupIdOf(post.id))) gather(post, call);
    enterGroup(database, groupIdOf(post.id), person.id, Date.now());
    return {};
  },

  getParty({ partyId }, call) {
    const { database, person } = call;
    const { id, title } = findPost(partyId, call);
    const groupId = groupIdOf(id);
    // While no group exists, the owner is empty and the party counts as not muted, so its status
    // is ongoing.
    const { ownerId = '', isMuted = false } = database.chats.get(groupId)?.group ?? {};
    return {
      party: {
        id,
        title,
        postId: id,
        chatRoomId: groupId,
        creatorUserId: ownerId,
        status: isMuted ? StatusOfPartner.STATUS_CLOSED : StatusOfPartner.STATUS_ONGOING,
      },
      partnerCount: listSeats(database, groupId).length,
      attendee: isMemberOf(database, groupId, person.id)
        ? { id: `${groupId}/${person.id}`, user: describePerson(person, call) }
        : undefined,
    };
  },

  /** The owner first, then by the time of joining. */
  listAttendees({ partyId, pagination }, call) {
    const { database, person } = call;
    const groupId = groupIdOf(partyId);
    const { group } = findGroupOf(database, groupId, person.id);
    const seats = listSeats(database, groupId);
    // Smaller keys come first, so -1 puts the owner before members whose `enteredAfter` is 0 or
    // more. Seats with equal values are ordered by their id.
    const { page, nextCursor } = pageOf(seats, pagination, ({ personId, enteredAfter }) => [
      personId === group.ownerId ? -1 : enteredAfter,
    ]);
    // A seat whose person is gone yields an empty array, which `flatMap` drops. The page can
    // therefore have fewer items than the limit while `nextCursor` still leads on, as it is taken
    // from the seats.
    return { items: page.flatMap((seat) => describeAttendee(seat, call)), nextCursor };
  },

  kickOutAttendee({ attendeeId, banUser }, { database, person }) {
    // The seat provides both the chat and the person to remove, so the request needs no party id.
    // The caller is passed on as `ownerId`.
    const seat = database.chatSeats.get(attendeeId);
    if (!seat) throw new ApiError(404, 'ATTENDEE_NOT_FOUND', '没有找到这位成员');
    const removal = { ownerId: person.id, personId: seat.personId, isBanned: banUser };
    removeFromGroup(database, seat.chatId, removal, Date.now());
    return {};
  },

  endParty({ partyId }, { database, person }) {
    endGroup(database, groupIdOf(partyId), person.id);
    return {};
  },

  leaveParty({ partyId }, { database, person }) {
    leaveGroup(database, groupIdOf(partyId), person.id, Date.now());
    return {};
  },
});

/**
 * Creates the chat group. Participants without a chat device can't join by themselves, so they are in it from the
 * start.
 */
function gather(post: Post, call: Call): void {
  const { database, person } = call;
  const onBoard = listGroups(post, call).flatMap((group) => listPaidTickets(group, database));
  const isAway = (personId: string) => !database.chatDevices.get(personId);
  // The club's boss owns the group even when someone else's join opens it. The caller becomes the
  // owner if no boss is found. People with a chat device are left out of `memberIds`; they enter
  // through `joinParty`.
  openGroup(database, {
    postId: post.id,
    ownerId: findBossId(findClub(post.clubId, call), call) ?? person.id,
    memberIds: onBoard.map(({ holderId }) => holderId).filter(isAway),
  });
}

/**
 * The return type includes the empty array so that `flatMap` in `listAttendees` can leave out a
 * seat without a person.
 */
function describeAttendee(
  { id, personId }: ChatSeat,
  call: Call,
): MessageInitShape<typeof ListAttendeesResponse_ItemSchema> | [] {
  const person = call.database.people.get(personId);
  if (!person) return [];
  const { nickname, gender } = person;
  return {
    attendee: { id, user: describePerson(person, call) },
    profile: { userId: personId, nickname, gender, imId: imIdOf(personId) },
  };
}
