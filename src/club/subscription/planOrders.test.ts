/*
 * Tests PlanOrders against a sandbox backend, with an in-memory IndexedDB for storage. Every step
 * builds a new PlanOrders, so what one step knows of another comes from the stored box or the
 * backend, not from the object. The second test replaces fetch with prepared answers.
 */
import 'fake-indexeddb/auto';
import { create, toBinary } from '@bufbuild/protobuf';
import { beforeEach, expect, it, vi } from 'vitest';
import { requestContext } from '#/data/requestContext';
import { userKeyValueCache } from '#/data/stores/keyValueCache';
import { OrderStatus } from '#/payment/shared/orderStatus';
import { GetOrderInfoResponseSchema } from '#/proto/gen/peltra/order_pb';
import { PlanSchema } from '#/proto/gen/subscription_pb';
import { countChanges, listChangesSince } from '#/services/changes';
import { logIn } from '../../../sandbox/testClient';
import { provideSandbox } from '../../../sandbox/testSandbox';
import { fetchSubscriptionStatus, isProfessionalAt } from '../shared/professionalEdition';
import { PlanOrders } from './planOrders';

const sandbox = provideSandbox();
/** The edition of this club ends in thirty hours. */
const clubId = 'c103';
const [month, year] = [
  create(PlanSchema, { id: 'month', price: { value: '39.9' } }),
  create(PlanSchema, { id: 'year', price: { value: '299' } }),
];
const paidOrder = toBinary(
  GetOrderInfoResponseSchema,
  create(GetOrderInfoResponseSchema, { status: OrderStatus.pay }),
);

beforeEach(async () => {
  requestContext.initRequestContext(`${sandbox.url}/api/`);
  requestContext.setApiToken((await logIn(sandbox.url, '13800000003')).sessionId);
  // PlanOrders takes the user's box when it is constructed, so the box is opened before a test
  // body runs.
  await userKeyValueCache.openKeyValueBox('owner');
});

it('detects a paid renewal by its later end, and reuses the same order until then', async () => {
  expect(await new PlanOrders(clubId).checkPaid()).toBe(false);
  const order = await new PlanOrders(clubId).findOrCreate(month);
  // The edition is active before any payment, yet checkPaid stays false: the end hasn't moved past
  // the one stored with the order.
  expect(isProfessionalAt(await fetchSubscriptionStatus(clubId), Date.now())).toBe(true);
  expect(await new PlanOrders(clubId).checkPaid()).toBe(false);
  expect(await new PlanOrders(clubId).findOrCreate(month)).toEqual(order);
  // Orders are kept by plan id. The unpaid month order is looked up first, but doesn't prevent one
  // for the year.
  expect((await new PlanOrders(clubId).findOrCreate(year)).orderId).not.toBe(order.orderId);

  // Taken before the payment, so that the list below holds just the changes made after it.
  const count = countChanges();
  const body = JSON.stringify({ orderId: order.orderId });
  await fetch(`${sandbox.url}/pages/payment`, { method: 'POST', body });
  // The end is now later, so this call forgets both orders. That is why the next check gives false
  // and the month plan gets a new order.
  expect(await new PlanOrders(clubId).checkPaid()).toBe(true);
  expect(listChangesSince(count, 'club')).toEqual([clubId]);
  expect(await new PlanOrders(clubId).checkPaid()).toBe(false);
  expect((await new PlanOrders(clubId).findOrCreate(month)).orderId).not.toBe(order.orderId);
});

it.each<[string, () => Response]>([
  ['is out of reach', () => new Response('busy', { status: 503 })],
  ['is paid, before its edition follows', () => new Response(paidOrder as BodyInit)],
])('orders nothing new, of any plan, while the first order %s', async (_, answer) => {
  await new PlanOrders(clubId).findOrCreate(month);
  const fetching = vi.spyOn(globalThis, 'fetch').mockImplementation(async () => answer());
  // The month plan meets its own stored order, the year plan meets it as another plan's.
  for (const plan of [month, year]) {
    fetching.mockClear();
    await expect(new PlanOrders(clubId).findOrCreate(plan)).rejects.toThrow();
    // One request means that it stopped at the order lookup, before creating anything.
    expect(fetching).toHaveBeenCalledOnce();
  }
  fetching.mockRestore();
});
