/*
 * Tests the social side of accounts through the sandbox's public calls: who sees private profile
 * fields, how follows and blocks change both people's lists, and how fans are paged. Tests log in
 * by phone number and act through the clients they get. The helper's look also compares the
 * counters with the lists, so each use of it checks that the two agree.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { PeltraService } from '#/proto/gen/peltra/peltra_pb';
import { BlockUserType } from '#/proto/gen/peltra/profile_pb';
import { clientOf, logIn } from './testClient.ts';
import { provideSandbox } from './testSandbox.ts';

const sandbox = provideSandbox(beforeEach, afterEach);

/** Creates an account without followers. */
async function signUp(cellphone: string) {
  const { sessionId, profile } = await logIn(sandbox.url, cellphone);
  const client = clientOf(sandbox.url, PeltraService, sessionId);
  const id = profile?.id ?? '';
  return {
    id,
    client,
    follow: (other: string) => client.callFollowUser({ id: other }),
    // Shows an account as this client sees it, its own by default. The lists belong to `other`,
    // but isFollowing is about the viewer.
    async look(other = id) {
      const profile = await client.callGetProfileV2({ id: other });
      const request = { userId: other };
      const fans = await client.callListFans(request);
      const followed = await client.callListFollowing(request);
      expect([profile.followerCount, profile.followingCount]).toEqual([
        fans.profiles.length,
        followed.profiles.length,
      ]);
      return {
        fans: fans.profiles.map((fan) => fan.id),
        followed: followed.profiles.map((person) => person.id),
        isFollowing: profile.following,
      };
    },
  };
}

test('only the person sees their birthday, weight, height and phone number', async () => {
  const [one, other] = [await signUp('19900000001'), await signUp('19900000002')];
  const birthday = { year: 1996, month: 2, day: 9 };
  await one.client.callUpdateProfile({ birthday, weightGram: 65_000, heightCentimeter: 170 });
  // Reads the profile of `one` with the client of whoever is passed in, so both calls below differ
  // only in the viewer.
  const look = async ({ client }: typeof one) => {
    const { base, maskedCellphone } = await client.callGetProfileV2({ id: one.id });
    return [base?.birthday?.year, base?.weightGram, base?.heightCentimeter, maskedCellphone];
  };
  expect(await look(one)).toEqual([1996, 65_000, 170, '199****0001']);
  // A hidden birthday is a message field and so undefined; hidden numbers and strings arrive as
  // the protobuf defaults, 0 and ''.
  expect(await look(other)).toEqual([undefined, 0, 0, '']);
});

test('a follow shows on both sides until it ends, and a block ends it for both', async () => {
  const [one, other] = [await signUp('19900000001'), await signUp('19900000002')];
  await one.follow(other.id);
  // Following twice must succeed and still leave a single entry in both lists.
  await one.follow(other.id);
  expect(await one.look()).toMatchObject({ fans: [], followed: [other.id] });
  expect(await one.look(other.id)).toEqual({ fans: [one.id], followed: [], isFollowing: true });
  expect(await other.look(one.id)).toMatchObject({ isFollowing: false });

  await one.client.callUnfollowUser({ id: other.id });
  expect(await other.look()).toMatchObject({ fans: [], followed: [] });
  // Nobody can follow themselves: that is a bad request (400), whereas a block gives 403.
  await expect(one.follow(one.id)).rejects.toMatchObject({ status: 400 });

  await one.follow(other.id);
  await other.follow(one.id);
  // `id` is the person to be blocked. The same request also serves to list the blocked people and
  // to unblock.
  const block = { id: one.id, blockType: BlockUserType.USER_BAN_USER };
  await other.client.callBlockUser(block);
  // The block has removed both follows, the one by the blocked person and the one by the blocker.
  expect(await one.look()).toMatchObject({ fans: [], followed: [] });
  await expect(one.follow(other.id)).rejects.toMatchObject({ status: 403 });
  // The refusal holds for the blocker too, until they unblock.
  await expect(other.follow(one.id)).rejects.toMatchObject({ status: 403 });
  const listBlocked = async () => {
    const { blockedUsers } = await other.client.callGetBlockList(block);
    return blockedUsers.map(({ id }) => id);
  };
  expect(await listBlocked()).toEqual([one.id]);
  await other.client.callUnblockUser(block);
  expect(await listBlocked()).toEqual([]);
  await one.follow(other.id);
});

test('pages of fans have no gaps while new fans come', async () => {
  const newcomer = await signUp('19900000003');
  const { profile: star } = await logIn(sandbox.url, '13800000001');
  const userId = star?.id ?? '';
  const listFans = (cursor: string) =>
    newcomer.client.callListFans({ userId, pagination: { cursor, limit: 100 } });

  const seen: string[] = [];
  let cursor = '';
  // An empty cursor asks for the first page, and an empty nextCursor ends the loop, so the body
  // has to run once before the check.
  do {
    const { profiles, nextCursor } = await listFans(cursor);
    seen.push(...profiles.map(({ id }) => id));
    // The cursor is empty only in the first round, so the new fan arrives between pages one and
    // two. If pages were counted by offset, everybody would move down by one and the last fan of
    // page one would come again.
    if (!cursor) await newcomer.follow(userId);
    cursor = nextCursor;
  } while (cursor);
  // Proves that the loop went through many pages; the check for duplicates would mean little on a
  // single one.
  expect(seen.length).toBeGreaterThan(3000);
  expect(new Set(seen).size).toBe(seen.length);
  // A fresh list starts with the newest fan, which is why the follow above could disturb the
  // paging.
  expect((await listFans('')).profiles[0]?.id).toBe(newcomer.id);
});
