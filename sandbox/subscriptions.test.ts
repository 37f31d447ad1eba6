/*
 * Checks, over HTTP against a running sandbox, how a club buys an edition and who may see or buy
 * one. Each test logs in as a person acting for a club, and the club id sent with the calls
 * decides which subscription is meant. Both tests share one world, so they use different clubs:
 * the payment in the first can't change what the second reads.
 */
import { expect, it } from 'vitest';
import { ClubSubscriptionService, SubscriptionStatus } from '#/proto/gen/subscription_pb';
import { clientOf, logIn } from './testClient.ts';
import { provideSandbox } from './testSandbox.ts';
import { days } from './world/time.ts';

const sandbox = provideSandbox();

async function enterShop(cellphone: string, clubId: string) {
  const { sessionId } = await logIn(sandbox.url, cellphone);
  return clientOf(sandbox.url, ClubSubscriptionService, sessionId, clubId);
}

/**
 * Sends no session: the order id alone says what is paid. Returns the whole response, so that a
 * test can check a refused payment too.
 */
const payFor = (orderId: string) =>
  fetch(`${sandbox.url}/pages/payment`, { method: 'POST', body: JSON.stringify({ orderId }) });

it('opens the edition with the payment, and adds a renewal to the time that is left', async () => {
  const shop = await enterShop('13800000003', 'c103');
  const { plans } = await shop.callListPlan();
  const plan = plans.find(({ durationDays }) => durationDays === 30);
  // Converts seconds to milliseconds, the unit of `days`.
  const readEnd = async () =>
    Number((await shop.callGetStatus()).subscriptionExpirationTime?.seconds) * 1000;
  const before = await readEnd();

  const { orderIdText } = await shop.callCreatePlanOrder({ planId: plan?.id ?? '' });
  // An order alone adds no time; only its payment does.
  expect(await readEnd()).toBe(before);
  expect((await payFor(orderIdText)).status).toBe(200);
  expect(await readEnd()).toBe(before + days(30));
  // An order can be paid once. The second attempt is a conflict.
  expect((await payFor(orderIdText)).status).toBe(409);
});

it('tells each edition’s limits to the staff, and sells to the founder alone', async () => {
  // The founder of one club, and a manager of another.
  const organiser = '13800000001';
  const [own, helped] = [await enterShop(organiser, 'c101'), await enterShop(organiser, 'c102')];
  const [professional, basic] = await Promise.all([own.callGetStatus(), helped.callGetStatus()]);
  expect([professional.status, basic.status]).toEqual([
    SubscriptionStatus.PROFESSIONAL,
    SubscriptionStatus.NONE,
  ]);
  // Index 0 is the professional edition, index 1 the club without a subscription, which has limits
  // of its own.
  const limits = [professional, basic].map(({ tier }) => tier?.limitation?.postLimitation);
  expect(limits[0]).toMatchObject({ setOverbook: true, setQuestionnaire: true });
  expect(limits[1]).toMatchObject({ canCreate: true, setOverbook: false });
  expect(limits[1]?.groupLimit).toBeGreaterThan(0);
  expect(limits[0]?.groupLimit).toBeGreaterThan(limits[1]?.groupLimit ?? 0);

  const refused = { status: 403 };
  // The manager could read the status above, but may not order.
  await expect(helped.callCreatePlanOrder({ planId: 'month' })).rejects.toMatchObject(refused);
  const stranger = await enterShop('13800000002', 'c101');
  await expect(stranger.callGetStatus()).rejects.toMatchObject(refused);
});
