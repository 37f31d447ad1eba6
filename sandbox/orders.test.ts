import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { create } from '@bufbuild/protobuf';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { BindIdentityInfoIdsToOrderRequestSchema } from '#/proto/gen/peltra/identity_pb';
import {
  GetOrderInfoRequestSchema,
  JoinCampaignRequestSchema,
  PayOrderRequestSchema,
} from '#/proto/gen/peltra/order_pb';
import { PeltraService } from '#/proto/gen/peltra/peltra_pb';
import { type Sandbox, startSandbox } from './server.ts';
import { clientOf, logIn } from './testClient.ts';

let folder: string;
let sandbox: Sandbox;

beforeAll(async () => {
  folder = mkdtempSync(join(tmpdir(), 'peltra-orders-'));
  sandbox = await startSandbox({ port: 0, folder });
});

afterAll(async () => {
  await sandbox.stop();
  rmSync(folder, { recursive: true });
});

async function enterAs(cellphone: string) {
  const { sessionId } = await logIn(sandbox.url, cellphone);
  return clientOf(sandbox.url, PeltraService, sessionId);
}

const askCashDesk = (matter: string, orderId: string) =>
  fetch(`${sandbox.url}/pages/${matter}`, { method: 'POST', body: JSON.stringify({ orderId }) });

test('an order is its buyer’s alone, and is paid once', async () => {
  const [buyer, stranger] = [await enterAs('13800000002'), await enterAs('19900000000')];
  const campaignId = 'free-places-1';
  const purchase = create(JoinCampaignRequestSchema, { campaignId, ticket: { count: 2 } });
  const { orderId, skipPay } = await buyer.callJoinCampaign(purchase);
  expect(skipPay).toBe(false);
  await expect(buyer.callJoinCampaign(purchase)).rejects.toMatchObject({ code: 'ORDER_UNPAID' });

  const reading = create(GetOrderInfoRequestSchema, { orderId });
  const order = { campaignId, postId: 'free-places', ticketNum: 2, totalPrice: { value: '256' } };
  expect(await buyer.callGetOrderInfo(reading)).toMatchObject({ ...order, status: 100 });
  const payment = create(PayOrderRequestSchema, {
    orderId,
    choice: { case: 'alipayH5', value: {} },
  });
  const naming = create(BindIdentityInfoIdsToOrderRequestSchema, { orderId });
  for (const attempt of [
    () => stranger.callGetOrderInfo(reading),
    () => stranger.callPayOrder(payment),
    () => stranger.callBindIdentityInfoIdsToOrder(naming),
  ]) {
    await expect(attempt()).rejects.toMatchObject({ status: 404, code: 'ORDER_NOT_FOUND' });
  }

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
