import 'fake-indexeddb/auto';
import { create } from '@bufbuild/protobuf';
import { beforeEach, expect, it } from 'vitest';
import { requestContext } from '#/data/requestContext';
import { userKeyValueCache } from '#/data/stores/keyValueCache';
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

beforeEach(async () => {
  requestContext.initRequestContext(`${sandbox.url}/api/`);
  requestContext.setApiToken((await logIn(sandbox.url, '13800000003')).sessionId);
  await userKeyValueCache.openKeyValueBox('owner');
});

it('detects a paid renewal by its later end, and reuses the same order until then', async () => {
  expect(await new PlanOrders(clubId).checkPaid()).toBe(false);
  const order = await new PlanOrders(clubId).findOrCreate(month);
  expect(isProfessionalAt(await fetchSubscriptionStatus(clubId), Date.now())).toBe(true);
  expect(await new PlanOrders(clubId).checkPaid()).toBe(false);
  expect(await new PlanOrders(clubId).findOrCreate(month)).toEqual(order);
  expect((await new PlanOrders(clubId).findOrCreate(year)).orderId).not.toBe(order.orderId);

  const count = countChanges();
  const body = JSON.stringify({ orderId: order.orderId });
  await fetch(`${sandbox.url}/pages/payment`, { method: 'POST', body });
  expect(await new PlanOrders(clubId).checkPaid()).toBe(true);
  expect(listChangesSince(count, 'club')).toEqual([clubId]);
  expect(await new PlanOrders(clubId).checkPaid()).toBe(false);
  expect((await new PlanOrders(clubId).findOrCreate(month)).orderId).not.toBe(order.orderId);
});
