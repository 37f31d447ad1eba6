/*
 * Tests the merchant service through a client, as an organiser and as a stranger to the club. One
 * test compares the sums of months, campaigns and tickets, the other follows a withdrawal into the
 * balance and the records. Both use the same sandbox and club, so the balance is compared with one
 * read just before.
 */
import { expect, test } from 'vitest';
import { MerchantService } from '#/proto/gen/peltra/merchant_pb';
import { clientOf, logIn } from './testClient.ts';
import { provideSandbox } from './testSandbox.ts';

const sandbox = provideSandbox();

/**
 * The client is tied to both the session and the club, so the same club can be tried with
 * different people.
 */
async function enterBank(cellphone: string, clubId: string) {
  const { sessionId } = await logIn(sandbox.url, cellphone);
  return clientOf(sandbox.url, MerchantService, sessionId, clubId);
}

const organiser = '13800000001';
const stranger = '13800000002';

test('a club’s months and campaigns add up, and only its staff sees them', async () => {
  const bank = await enterBank(organiser, 'c101');
  const now = new Date();
  const months = await Promise.all(
    [0, 1, 2].map((back) => {
      // In January, `back` makes the month negative, and `Date` moves on to the year before. The
      // first day exists in every month, so nothing spills over.
      const month = new Date(now.getFullYear(), now.getMonth() - back, 1);
      const request = { year: month.getFullYear(), month: month.getMonth() + 1 };
      return bank.callOperateStatsByMonth(request);
    }),
  );
  const [item] = months.flatMap(({ items }) => items).filter((one) => !one.isPendingPayment);
  const { id: campaignId = '' } = item?.campaign ?? {};
  const { operateStatsForCampaign, items, unfinishedItems } = await bank.callOperateStatsByCampaign(
    { campaignId },
  );
  expect(operateStatsForCampaign?.actualIncome).toEqual(item?.actualIncome);
  // Includes tickets that were paid out without a check-in.
  const payers = [...items, ...unfinishedItems.filter(({ finishTime }) => finishTime)];
  // Sums in hundredths and rounds before comparing, because 1.1 * 100 is 110.00000000000001.
  const paid = payers.reduce((sum, { userPay }) => sum + Number(userPay?.value) * 100, 0);
  expect(Math.round(paid)).toBe(Math.round(Number(item?.userPay?.value) * 100));

  // The stranger can log in; it's the calls for this club that must fail.
  const outsider = await enterBank(stranger, 'c101');
  const refused = { status: 403 };
  await expect(outsider.callOperateStatsTotal()).rejects.toMatchObject(refused);
  await expect(outsider.callOperateStatsByCampaign({ campaignId })).rejects.toMatchObject(refused);
  await expect(outsider.callQueryApplyList()).rejects.toMatchObject(refused);
  await expect(outsider.callApplySettle({ amt: { value: '1' } })).rejects.toMatchObject(refused);
});

test('a withdrawal lowers the balance and is the first of the records, which have a second page', async () => {
  const bank = await enterBank(organiser, 'c101');
  // In hundredths, so that the 100.5 below is exactly 10,050.
  const readBalance = async () =>
    Math.round(Number((await bank.callOperateStatsTotal()).settleBalance?.value) * 100);
  const before = await readBalance();
  await bank.callApplySettle({ amt: { value: '100.5' } });
  expect(await readBalance()).toBe(before - 10_050);

  const first = await bank.callQueryApplyList({ pagination: { cursor: '', limit: 20 } });
  expect(first.applyList[0]).toMatchObject({ amt: { value: '100.50' }, success: true });
  const pagination = { cursor: first.cursor, limit: 20 };
  const second = await bank.callQueryApplyList({ pagination });
  // A full page and a non-empty second one need more than 20 records, so the sandbox must already
  // have some before this withdrawal.
  expect(first.applyList).toHaveLength(20);
  expect(second.cursor).toBe('');
  expect(second.applyList.length).toBeGreaterThan(0);
});
