/*
 * Tests campaigns in the sandbox through the API, each time as a signed-in person. `openPost`
 * joins the answers of three calls into a few flags and numbers, and the table of states compares
 * these with the state that a post id names. The later tests cover the feed, access to
 * participants and groups, favourites and reports, and the closing of a campaign. One test skips
 * the API and builds worlds directly, to try many start times.
 */
import { type Timestamp, timestampFromMs, timestampMs } from '@bufbuild/protobuf/wkt';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { CampaignStatus } from '#/proto/gen/peltra/campaign_pb';
import { FavoriteTargetType } from '#/proto/gen/peltra/campaign_reading_pb';
import { ReportType } from '#/proto/gen/peltra/profile_pb';
import { provideSandbox } from './testSandbox.ts';
import { createWorld } from './world/index.ts';
import { createPeople } from './world/people.ts';
import { days, hours } from './world/time.ts';

/**
 * `organiser` may list the participants of 'jiuxi-1-1' and `member` may not. `member` has places
 * in some of the showcase posts, `stranger` has none at all.
 */
const [organiser, member, stranger] = ['13800000001', '13800000002', '19900000000'] as const;

const sandbox = provideSandbox();
const { enterAs } = sandbox;
const oldSandbox = provideSandbox(beforeAll, afterAll, days(21));

type Peltra = Awaited<ReturnType<typeof enterAs>>;

/**
 * The post and its details need only the post id, so they load together. The participant status
 * needs the campaign ids from the details, so it has to wait.
 */
async function openPost(peltra: Peltra, postId: string) {
  const [{ campaign }, { details }] = await Promise.all([
    peltra.callGetCampaign({ postId }),
    peltra.callListCampaignDetails({ choice: { case: 'postId', value: postId } }),
  ]);
  const campaignIds = details.map(({ campaignInfo }) => campaignInfo?.id ?? '');
  const { items } = await peltra.callListParticipantStatus({ campaignIds });
  // A missing time counts as 0, the year 1970, and so as past: without `startJoinTime` a post is
  // not `opensLater`, and without `joinDeadline` a campaign counts as closed.
  const isPast = (time?: Timestamp) => (time ? timestampMs(time) : 0) < Date.now();
  // Without any details, `every` gives true, the sum is 0 and `some` gives false, so such a post
  // looks closed, with no places and no waiting list.
  return {
    opensLater: !isPast(campaign?.startJoinTime),
    hasBegun: campaign?.finish,
    isOver: campaign?.status === CampaignStatus.ENDED,
    isClosed: details.every(({ campaignInfo }) => isPast(campaignInfo?.joinDeadline)),
    places: details.reduce((sum, { remainCount }) => sum + remainCount, 0),
    canWait: details.some(({ campaignInfo }) => campaignInfo?.allowOverbook),
    own: items.map(({ isPaid, isInsuranceAvailable }) => ({ isPaid, isInsuranceAvailable })),
  };
}

/**
 * The base for posts that can be joined now. Rows spread it first and then override single flags,
 * as 'closed' does.
 */
const open = { opensLater: false, hasBegun: false, isOver: false, isClosed: false };
const some = expect.toSatisfy((count: number) => count > 0);

// Each name is the start of a post id. `toMatchObject` ignores fields that a row leaves out, but
// arrays must agree in length, so `own: []` means that the member has no place there.
test.each([
  ['not-open', { opensLater: true }],
  ['over', { opensLater: false, isOver: true }],
  ['under-way', { opensLater: false, hasBegun: true, isOver: false }],
  ['closed', { ...open, isClosed: true }],
  ['free-places', { ...open, places: some, own: [] }],
  ['waiting-list', { ...open, places: 0, canWait: true, own: [] }],
  ['sold-out', { ...open, places: 0, canWait: false, own: [] }],
  ['insurance', { ...open, own: [{ isPaid: true, isInsuranceAvailable: true }] }],
  ['unpaid', { ...open, own: [{ isPaid: false, isInsuranceAvailable: false }] }],
  [
    'on-board',
    { ...open, places: 0, canWait: false, own: [{ isPaid: true, isInsuranceAvailable: false }] },
  ],
])('the campaign %s has the state of its name, also after three weeks', async (name, expected) => {
  // This `enterAs` hides the outer one, so each round signs in to the sandbox whose showcase it
  // reads.
  for (const { enterAs, showcase } of [sandbox, oldSandbox]) {
    // The first id that starts with the name wins, so no other showcase id before it may start
    // with the same text.
    const postId = showcase.find((id) => id.startsWith(name)) ?? '';
    expect(await openPost(await enterAs(member), postId)).toMatchObject(expected);
  }
});

test('a new world has campaigns to join, whatever its start time', () => {
  const monday = Date.UTC(2025, 5, 2);
  // Makes 34 worlds, at hours 0, 5, 10 and so on to 165. As 5 and 24 share no factor, the first 24
  // steps already meet each hour of the day.
  for (let hour = 0; hour < 7 * 24; hour += 5) {
    const now = monday + hours(hour + 0.5);
    const { posts, campaigns } = createWorld(now);
    // Collects posts that still lie ahead but have no campaign with an open deadline. A post
    // without any campaign lands here too, because `every` then finds nothing that speaks against
    // it.
    const late = posts.filter(
      ({ id, startsAt }) =>
        startsAt > now &&
        id !== 'closed' &&
        campaigns.every(({ postId, joinDeadline }) => postId !== id || joinDeadline <= now),
    );
    // Comparing ids instead of a count makes a failure name the posts.
    expect(late.map(({ id }) => id)).toEqual([]);
    // Without this, a world with nothing ahead would pass the check above.
    expect(posts.filter(({ startsAt }) => startsAt > now).length).toBeGreaterThan(35);
  }
}, 20_000);

test('the feed keeps to city, tag and dates, and its pages follow one another', async () => {
  const peltra = await enterAs(member);
  // Loads page after page until the cursor comes back empty. The small limit of 3 makes the walk
  // cross page borders.
  const listAll = async (filter: { city?: string; tagId: number; until?: number }) => {
    const found = [];
    let cursor = '';
    // An empty cursor asks for the first page and also marks the end, so it can only be tested
    // after a call.
    do {
      const { userItems, nextCursor } = await peltra.callListRecommendedUsers({
        pagination: { cursor, limit: 3 },
        city: filter.city,
        choice: { case: 'postTagId', value: filter.tagId },
        startTimeRange: filter.until
          ? { start: timestampFromMs(Date.now()), end: timestampFromMs(filter.until) }
          : undefined,
      });
      found.push(...userItems.flatMap(({ post }) => post ?? []));
      cursor = nextCursor;
    } while (cursor);
    return found;
  };

  const everything = await listAll({ tagId: -1 });
  const ids = everything.map(({ id }) => id);
  // A post repeated on two pages would make the set smaller than the list.
  expect(new Set(ids).size).toBe(ids.length);
  expect(ids).not.toContain('over');

  // Kept in one value, so that the request and the filter below end at the same moment.
  const until = Date.now() + days(10);
  const narrowed = await listAll({ city: '330100', tagId: 101, until });
  expect(narrowed.length).toBeGreaterThan(0);
  // The expected list is filtered from the whole feed, so narrowing must also keep the order of
  // the posts.
  expect(narrowed).toEqual(
    everything.filter(
      ({ regionCode, tagIds, startTime }) =>
        regionCode === '330100' &&
        tagIds.includes(101) &&
        startTime !== undefined &&
        timestampMs(startTime) > Date.now() &&
        timestampMs(startTime) <= until,
    ),
  );
  expect(await listAll({ city: '510100', tagId: -1 })).toEqual([]);
});

test('only the club sees the participants, and only members join a group for members', async () => {
  const participantsOf = async (cellphone: string) =>
    (await enterAs(cellphone)).callListCampaignParticipants({ campaignId: 'jiuxi-1-1' });
  expect((await participantsOf(organiser)).participants).toHaveLength(13);
  await expect(participantsOf(member)).rejects.toMatchObject({ status: 403 });

  const newcomer = await enterAs(stranger);
  // The member has an unpaid place in this post, so the empty list shows that the status belongs
  // to the caller.
  expect((await openPost(newcomer, 'unpaid')).own).toEqual([]);
  const { records } = await newcomer.callListParticipatedRecords();
  expect(records).toEqual([]);
  const { items } = await newcomer.callCouldJoinCampaigns({
    campaignIds: ['shililangdang-1', 'shililangdang-2'],
  });
  // Compared by position: the answers must come in the order of the ids in the request.
  expect(items.map(({ couldJoin }) => couldJoin)).toEqual([true, false]);
});

test('a favourite counts once, a report needs a reason and a reported account', async () => {
  const peltra = await enterAs(member);
  const favorite = {
    targetType: FavoriteTargetType.POST,
    targetId: 'jiuxi-1',
  };
  await peltra.callCreateFavorite(favorite);
  // The repeated call must succeed, yet leave `favoriteCount` at 1.
  await peltra.callCreateFavorite(favorite);
  const summary = await peltra.callGetActivityParticipantsSummary({
    choice: { case: 'postId', value: 'jiuxi-1' },
  });
  expect(summary).toMatchObject({ favoriteCount: 1, participantsCount: 19 });

  const report = (content: string, targetUserId: string) =>
    peltra.callCreateReport({
      type: ReportType.FRAUD,
      content,
      targetUserId,
      choice: { case: 'postId', value: 'jiuxi-1' },
    });
  // Each refused report has one wrong part: here the reason is empty, next the account is unknown.
  // The last call has both right and must not throw.
  await expect(report('', 'c101')).rejects.toMatchObject({ status: 400 });
  await expect(report('违法欺诈', 'nobody')).rejects.toMatchObject({ status: 404 });
  await report('违法欺诈', 'c101');
});

test('when a club calls off its campaign, all who have paid get a notice', async () => {
  const boss = createPeople().find(({ nickname }) => nickname === '赵一诺');
  const [club, paid] = [await enterAs(boss?.cellphone ?? ''), await enterAs(member)];
  const readLatest = async () => {
    const { unreadCount, firstRecord } = await paid.callGetParticipatedRecordUnreadCount();
    return { unreadCount, title: firstRecord?.title, content: firstRecord?.content };
  };
  // The records are loaded and the count checked at 0 first, so the 1 further down can only come
  // from the closing.
  await paid.callListParticipatedRecords();
  expect((await readLatest()).unreadCount).toBe(0);

  const closing = { campaignId: 'on-board-1' };
  // Tried before the club closes the campaign, so the 403 concerns the person and not a campaign
  // that has already ended.
  await expect(paid.callCloseCampaign(closing)).rejects.toMatchObject({ status: 403 });
  await club.callCloseCampaign(closing);
  expect(await readLatest()).toEqual({
    unreadCount: 1,
    title: '活动已取消',
    content: '费用已退回 ¥45.00',
  });
  // The table above expects a paid place in this post. After the closing it is gone, for the
  // member and in the club's list.
  expect(await openPost(paid, 'on-board')).toMatchObject({ isOver: true, own: [] });
  const { participants } = await club.callListCampaignParticipants({ campaignId: 'on-board-1' });
  expect(participants).toEqual([]);
});
