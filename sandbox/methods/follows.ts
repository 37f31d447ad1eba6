/*
 * Handles follows and blocks between people, and the list of people whom a club has blocked.
 * Follows and personal blocks are stored under an id made of two person ids, the acting one first,
 * so that a lookup needs no search and the direction matters. `blockType` decides whether a call
 * concerns the person or the club: personal blocks are written here, while club blocks go through
 * the club rules. The lists share `pageOfPeople`, which turns records into profiles.
 */
import { PeltraService } from '#/proto/gen/peltra/peltra_pb';
import { BlockUserType } from '#/proto/gen/peltra/profile_pb';
import { ApiError, type Call } from '../call.ts';
import { implement } from '../rpc.ts';
import { blockPerson, checkManages, unblockPerson } from '../rules/clubs.ts';
import { isActiveAccount, listFollowsBy, listFollowsOf } from '../rules/follows.ts';
import { newBlock, newFollow } from '../world/follows.ts';
import type { Person } from '../world/people.ts';
import { actorFor } from './clubs.ts';
import { pageOf } from './paging.ts';
import { describePerson } from './profiles.ts';

/**
 * Taken from `pageOf` itself, so the type follows when that signature changes.
 */
type Pagination = Parameters<typeof pageOf>[1];

export const followMethods = implement(PeltraService, {
  followUser({ id }, call) {
    const { database, person } = call;
    const followed = findOther(id, call);
    // The two directions have different ids and different errors: this one is the caller's own
    // block, which the caller can lift.
    if (database.blocks.get(`${person.id}-${followed.id}`)) {
      throw new ApiError(403, 'BLOCKED_BY_YOU', 'TA在你的黑名单里，先移出来才能关注');
    }
    if (database.blocks.get(`${followed.id}-${person.id}`)) {
      throw new ApiError(403, 'BLOCKED', '暂时不能关注TA');
    }
    const follow = newFollow(person.id, followed.id, Date.now());
    // A repeated follow keeps the first record with its time, so the person doesn't move to the
    // top of the list.
    if (!database.follows.get(follow.id)) database.follows.put(follow);
    return {};
  },

  unfollowUser({ id }, { database, person }) {
    // Doesn't use `findOther`, so that a deactivated person can still be unfollowed.
    database.follows.remove(`${person.id}-${id}`);
    return {};
  },

  listFollowing({ userId, pagination }, call) {
    const follows = listFollowsBy(userId || call.person.id, call.database);
    const { people, nextCursor } = pageOfPeople(follows, 'followedId', pagination, call);
    return { profiles: people, nextCursor };
  },

  listFans({ userId, pagination }, call) {
    const follows = listFollowsOf(userId || call.person.id, call.database);
    const { people, nextCursor } = pageOfPeople(follows, 'followerId', pagination, call);
    return { profiles: people, nextCursor };
  },

  blockUser({ id, blockType }, call) {
    const { database, person } = call;
    const blocked = findOther(id, call);
    // Returns before the personal part: blocking for a club creates no personal block and removes
    // no follows here.
    if (isForClub(blockType)) {
      blockPerson(database, actorFor(call), blocked.id, Date.now());
      return {};
    }
    const block = newBlock(person.id, blocked.id, Date.now());
    if (!database.blocks.get(block.id)) database.blocks.put(block);
    // A block ends both follows.
    database.follows.remove(`${person.id}-${blocked.id}`);
    database.follows.remove(`${blocked.id}-${person.id}`);
    return {};
  },

  unblockUser({ id, blockType }, call) {
    const { database, person } = call;
    if (isForClub(blockType)) unblockPerson(database, actorFor(call), id);
    else database.blocks.remove(`${person.id}-${id}`);
    return {};
  },

  /** With `reverse`, tells whether the other person has blocked the caller. */
  isBlock({ id, reverse }, { database, person }) {
    // For caller u1 and other person u2, the id is `u1-u2`, or `u2-u1` with `reverse`.
    const [sourceId, targetId] = reverse ? [id, person.id] : [person.id, id];
    const isBlock = database.blocks.get(`${sourceId}-${targetId}`) !== undefined;
    const blockType = BlockUserType.USER_BAN_USER;
    return { isBlock, blocks: isBlock ? [{ blockType, isBlock, sourceId, targetId }] : [] };
  },

  getBlockList({ pagination, blockType }, call) {
    const { database, person, clubId } = call;
    if (isForClub(blockType)) {
      checkManages(database, actorFor(call));
      const blocks = database.clubBlocks.filter((block) => block.clubId === clubId);
      const { people, nextCursor } = pageOfPeople(blocks, 'personId', pagination, call);
      return { blockedUsers: people, nextCursor };
    }
    // Inactive accounts are dropped before paging, so they take up no room on a page.
    const blocks = database.blocks.filter(
      ({ blockerId, blockedId }) => blockerId === person.id && isActiveAccount(blockedId, database),
    );
    const { people, nextCursor } = pageOfPeople(blocks, 'blockedId', pagination, call);
    return { blockedUsers: people, nextCursor };
  },
});

/** Newest first. */
function pageOfPeople<Side extends string>(
  records: readonly ({ id: string; createdAt: number } & Record<Side, string>)[],
  side: Side,
  pagination: Pagination,
  call: Call,
) {
  const { page, nextCursor } = pageOf(records, pagination, ({ createdAt }) => [-createdAt]);
  // The cursor comes from the records, not from the people. A record without a person shortens the
  // page but doesn't disturb the next one.
  const people = page.flatMap((record) => {
    const person = call.database.people.get(record[side]);
    // `flatMap` takes a single object as well as a list, and the empty list drops the record.
    return person ? describePerson(person, call) : [];
  });
  return { people, nextCursor };
}

function findOther(id: string, { database, person }: Call): Person {
  const other = database.people.get(id);
  // A deactivated account gets the same answer as an unknown id, so callers can't tell the two
  // apart.
  if (!other || other.deactivated) throw new ApiError(404, 'USER_NOT_FOUND', '没有找到这个用户');
  if (other.id === person.id) throw new ApiError(400, 'OWN_ACCOUNT', '不能对自己这样做');
  return other;
}

/** A club has one list of blocked people for all its staff. */
const isForClub = (blockType: BlockUserType) => blockType === BlockUserType.CLUB_BAN_USER;
