/*
 * Follows one order from joining a campaign to its payment, through the API and the pay page's
 * requests. The steps share one order and build on each other: it must be unpaid for the first
 * checks and paid for the last ones.
 */
import { expect, test } from 'vitest';
import { provideSandbox } from './testSandbox.ts';

const sandbox = provideSandbox();
const { enterAs } = sandbox;

const askCashDesk = (matter: string, orderId: string) =>
  fetch(`${sandbox.url}/pages/${matter}`, { method: 'POST', body: JSON.stringify({ orderId }) });

test('only the buyer sees an order, and it is paid once', async () => {
  const [buyer, stranger] = [await enterAs('13800000002'), await enterAs('19900000000')];
  const campaignId = 'free-places-1';
  const purchase = { campaignId, ticket: { count: 2 } };
  const { orderId, skipPay } = await buyer.callJoinCampaign(purchase);
  expect(skipPay).toBe(false);
  // The unpaid order blocks a second one for the same campaign.
  await expect(buyer.callJoinCampaign(purchase)).rejects.toMatchObject({ code: 'ORDER_UNPAID' });

  const reading = { orderId };
  const order = { campaignId, postId: 'free-places', ticketNum: 2, totalPrice: { value: '256' } };
  expect(await buyer.callGetOrderInfo(reading)).toMatchObject({ ...order, status: 100 });
  const payment = {
    orderId,
    choice: { case: 'alipayH5' as const, value: {} },
  };
  const naming = { orderId };
  // The calls are wrapped in functions so that each starts only when its turn comes. A stranger
  // gets 404, as if the order didn't exist.
  for (const attempt of [
    () => stranger.callGetOrderInfo(reading),
    () => stranger.callPayOrder(payment),
    () => stranger.callBindIdentityInfoIdsToOrder(naming),
  ]) {
    await expect(attempt()).rejects.toMatchObject({ status: 404, code: 'ORDER_NOT_FOUND' });
  }

  // This call only returns the address of the pay page. The order is settled by the cash desk's
  // request below, which needs no login.
  const { choice } = await buyer.callPayOrder(payment);
  expect(choice).toMatchObject({ value: { alipayH5Url: expect.stringContaining(orderId) } });
  expect(await (await askCashDesk('due-payment', orderId)).json()).toMatchObject({
    price: '256.00',
  });
  expect((await askCashDesk('payment', orderId)).status).toBe(200);
  expect((await askCashDesk('payment', orderId)).status).toBe(409);
  expect(await buyer.callGetOrderInfo(reading)).toMatchObject({ status: 200 });
  await expect(buyer.callPayOrder(payment)).rejects.toMatchObject({ code: 'ORDER_SETTLED' });
});
