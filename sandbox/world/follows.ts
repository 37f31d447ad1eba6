/*
 * Creates the follows and blocks between people, with ids made from both persons. The follows
 * among the people are random but seeded, those of the crowd are regular.
 */
import { seededRandom } from '../random.ts';
import type { Person } from './people.ts';
import { days, hours } from './time.ts';

export interface Follow {
  id: string;
  followerId: string;
  followedId: string;
  createdAt: number;
}

/** `blockerId` has blocked `blockedId`. */
export interface Block {
  id: string;
  blockerId: string;
  blockedId: string;
  createdAt: number;
}

/**
 * The id depends on the direction: a person following another and being followed back gives two
 * records.
 */
export const newFollow = (followerId: string, followedId: string, createdAt: number): Follow => ({
  id: `${followerId}-${followedId}`,
  followerId,
  followedId,
  createdAt,
});

export const newBlock = (blockerId: string, blockedId: string, createdAt: number): Block => ({
  id: `${blockerId}-${blockedId}`,
  blockerId,
  blockedId,
  createdAt,
});

/** Random follows between people. The whole crowd follows 陈屿. */
export function createFollows(people: readonly Person[], crowd: readonly Person[], now: number) {
  const findId = (name: string) => people.find(({ nickname }) => nickname === name)?.id ?? '';
  const blocks = ['胖虎', '沈默', '卢克'].map((name, index) =>
    newBlock(findId('林小满'), findId(name), now - days(10 + index)),
  );
  const random = seededRandom('follows');
  // Draws 3 to 25 people for each follower, then drops the follower and anyone separated from them
  // by a block, whichever side made it. Some people therefore follow fewer than were drawn.
  const follows = people.flatMap((follower) =>
    random
      .sample(people, random.integer(3, 25))
      .filter(
        (followed) =>
          followed !== follower &&
          !blocks.some(({ blockerId, blockedId }) =>
            [follower.id, followed.id].every((id) => id === blockerId || id === blockedId),
          ),
      )
      .map(({ id }) => newFollow(follower.id, id, now - days(random.integer(1, 300)))),
  );
  const star = findId('陈屿');
  // One hour apart, so that no two fans have the same time: fan 0 followed one day ago, fan 48
  // three days ago.
  const fans = crowd.map(({ id }, index) => newFollow(id, star, now - days(1) - hours(index)));
  return { follows: [...follows, ...fans], blocks };
}
