import { expect, test } from 'vitest';
import { MerchantService } from '#/proto/gen/peltra/merchant_pb';
import { BlockUserType } from '#/proto/gen/peltra/profile_pb';
import { openTestPhone } from './chat/testPhone.ts';
import { clientOf, logIn } from './testClient.ts';
import { provideSandbox } from './testSandbox.ts';

const sandbox = provideSandbox();
const organiser = '13800000001';
const member = '13800000002';
const bossOfThousands = '13800000005';

test('three thousand members are listed once each while some are removed', async () => {
  const boss = await sandbox.enterAs(bossOfThousands, 'c112');
  const seen: string[] = [];
  const removed: string[] = [];
  let cursor = '';
  do {
    const pagination = { cursor, limit: 100 };
    const { items, nextCursor } = await boss.callListMembersOfClub({ clubId: 'c112', pagination });
    seen.push(...items.map(({ user }) => user?.id ?? ''));
    // Remove the member that the cursor points at.
    const leaving = seen.at(-1) ?? '';
    if (nextCursor) {
      await boss.callClubKickedUser({ userId: leaving });
      removed.push(leaving);
    }
    cursor = nextCursor;
  } while (cursor);
  expect(seen).toHaveLength(3000);
  expect(new Set(seen).size).toBe(3000);
  const { totalCount } = await boss.callListMembersOfClub({ clubId: 'c112' });
  expect(totalCount).toBe(3000 - removed.length);
});

test('news of a club disappear when they are read or answered, for that club alone', async () => {
  const boss = await sandbox.enterAs(organiser, 'c101');
  const countUnread = async () =>
    (await boss.callGetParticipatedRecordUnreadCount({ clubId: 'c101' })).unreadCount;
  const countMessages = async () => {
    const { items } = await boss.callListClubMessageSummary();
    return items.find(({ club }) => club?.clubId === 'c101')?.messageCount ?? 0;
  };
  expect(await countUnread()).toBeGreaterThan(0);
  await boss.callListParticipatedRecordsOfClub({ clubId: 'c101' });
  expect(await countUnread()).toBe(0);

  const { records } = await boss.callListPendingParticipatedRecords({ clubId: 'c101' });
  const applications = await boss.callListMembersOfClub({ clubId: 'c101', applying: true });
  const open = applications.totalCount;
  expect(applications.items.length).toBeGreaterThan(open);
  expect(await countMessages()).toBe(records.length + open);

  const participatedRecordId = records[0]?.id;
  const elsewhere = await sandbox.enterAs(organiser, 'c102');
  await expect(
    elsewhere.callProcessRefundByParticipatedRecordResponse({ participatedRecordId, agree: true }),
  ).rejects.toMatchObject({ status: 404 });
  await boss.callProcessRefundByParticipatedRecordResponse({ participatedRecordId, agree: true });
  await boss.callClubApproveUserJoin({
    clubMemberId: applications.items[0]?.clubMemberId,
    agree: true,
  });
  expect(await countMessages()).toBe(records.length + open - 2);
});

test('a stranger gets a reason when the lists of a club are refused', async () => {
  const stranger = await sandbox.enterAs(member, 'c101');
  const blockType = BlockUserType.CLUB_BAN_USER;
  for (const ask of [
    () => stranger.callListMembersOfClub({ clubId: 'c101' }),
    () => stranger.callListClubMemberGroups(),
    () => stranger.callGetBlockList({ blockType }),
    () => stranger.callListParticipatedRecordsOfClub({ clubId: 'c101' }),
    () => stranger.callUpdateClubInfo({ joinClubNeedVerify: false }),
    () => stranger.callUpdateClubAlbum({ elements: [] }),
  ]) {
    await expect(ask()).rejects.toMatchObject({
      status: 403,
      msg: expect.stringContaining('主理人'),
    });
  }
});

test('only the organiser has an income, and the club shows them as its founder', async () => {
  const ask = async (cellphone: string) => {
    const { sessionId } = await logIn(sandbox.url, cellphone);
    const merchants = clientOf(sandbox.url, MerchantService, sessionId);
    return Promise.all([merchants.callGetMerchantInfo(), merchants.callQueryMerchantAccount()]);
  };
  const [{ merchantInfo }, { summaryIncome, settleBalance }] = await ask(organiser);
  expect(merchantInfo?.status).toBeDefined();
  expect(Number(summaryIncome)).toBeGreaterThan(Number(settleBalance));
  expect((await ask(member))[0].merchantInfo).toBeUndefined();

  const peltra = await sandbox.enterAs(organiser);
  const { profile } = await peltra.callGetClubInfo({ clubId: 'c101' });
  expect(profile?.id).toBe((await peltra.callGetProfileV2({})).base?.id);
});

test('the cover of a club has an average colour', async () => {
  const peltra = await sandbox.enterAs(organiser);
  const { background } = await peltra.callGetClubInfo({ clubId: 'c101' });
  const response = await fetch(`${background}?x-oss-process=image/average-hue`);
  expect((await response.json()).RGB).toMatch(/^0x[0-9a-f]{6}$/);
});

test('a friend in WeChat accepts every invitation', async () => {
  const boss = await sandbox.enterAs(organiser, 'c101');
  const { friends } = await (await fetch(`${sandbox.url}/wechat/people`)).json();
  const { inviteCode } = await boss.callGetInviteCode({ role: 20 });
  const send = async (path: string, friendId: string): Promise<string> => {
    const body = JSON.stringify({ path, friendId });
    const response = await fetch(`${sandbox.url}/wechat/cards`, { method: 'POST', body });
    return (await response.json()).reply;
  };
  const listCoaches = async () => {
    const { clubStuffs } = await boss.callListClubStuffs({ clubId: 'c101', role: 20 });
    return clubStuffs.map(({ userId }) => userId);
  };
  const friend = friends.find(({ nickname }: { nickname: string }) => nickname === '苏禾');
  const path = `packages/club/pages/coach/invite/index?clubId=c101&inviteCode=${inviteCode}`;
  expect(await send(path, friend.id)).toBe('苏禾接受了邀请');
  expect(await listCoaches()).toContain(friend.id);
  expect(await send(path, friend.id)).toContain('已经失效');
  expect(await send('pages/home/index', friend.id)).toBe('');
});

test('the secretary writes once to a person who leaves the form for a new club', async () => {
  const founder = await sandbox.enterAs(member);
  const phone = await openTestPhone(sandbox.url, member);
  await founder.callSendMsgBySecretary({});
  await founder.callSendMsgBySecretary({});
  const request = { id: 'c2c_im-secretary' };
  expect(await phone.ask('getConversation', request)).toMatchObject({
    data: { showName: 'Peltra 小秘书', unreadCount: 1 },
  });
});
