/*
 * Reads follow records in both directions. The lists and counts leave out people whose account is
 * deactivated or unknown.
 */
import type { Call } from '../call.ts';
import type { WorldDatabase } from '../world/index.ts';
import type { Person } from '../world/people.ts';

/** Counts the same records that the lists show. */
export function describeFollows({ id }: Person, { database, person }: Call) {
  // `following` describes the caller, whose id comes first in the key. Unlike the counts, it
  // doesn't check that the account is active.
  return {
    following: database.follows.get(`${person.id}-${id}`) !== undefined,
    followingCount: listFollowsBy(id, database).length,
    followerCount: listFollowsOf(id, database).length,
  };
}

export const listFollowsBy = (id: string, database: WorldDatabase) =>
  database.follows.filter(
    ({ followerId, followedId }) => followerId === id && isActiveAccount(followedId, database),
  );

/**
 * Checks the follower's account, where `listFollowsBy` checks the followed one.
 */
export const listFollowsOf = (id: string, database: WorldDatabase) =>
  database.follows.filter(
    ({ followerId, followedId }) => followedId === id && isActiveAccount(followerId, database),
  );

/** Lists leave out deleted accounts. */
export const isActiveAccount = (id: string, { people }: WorldDatabase): boolean =>
  people.get(id)?.deactivated === false;
