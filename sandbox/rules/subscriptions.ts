import { randomInt } from 'node:crypto';
import { ApiError } from '../call.ts';
import type { Database, ReadonlyDatabase } from '../records.ts';
import { OrderStatus } from '../world/orders.ts';
import {
  type Plan,
  type PlanOrder,
  planOrderLife,
  plans,
  type SubscriptionWorld,
} from '../world/subscriptions.ts';
import { days } from '../world/time.ts';
import { type Actor, type ClubDb, checkIsBoss, extendEdition } from './clubs.ts';

/* Orders of the professional edition: a club orders one of the plans and pays for it. */

export type SubscriptionDb = ClubDb & ReadonlyDatabase<SubscriptionWorld>;

/** Write access, for the rules in this file only. */
const writable = (db: SubscriptionDb) => db as SubscriptionDb & Database<SubscriptionWorld>;

export function orderPlan(
  db: SubscriptionDb,
  actor: Actor,
  planId: string,
  now: number,
): PlanOrder {
  checkIsBoss(db, actor);
  const { id, price } = findPlan(planId);
  return writable(db).planOrders.put({
    id: `9${randomInt(1e14, 2e14)}`,
    clubId: actor.clubId,
    buyerId: actor.actorId,
    planId: id,
    price,
    createdAt: now,
    paidAt: 0,
  });
}

export function findPlan(planId: string): Plan {
  const plan = plans.find(({ id }) => id === planId);
  if (!plan) throw new ApiError(404, 'PLAN_NOT_FOUND', '这个套餐已经下架了');
  return plan;
}

/** Editions and coins are paid in the same way. */
type PlatformOrder = Pick<PlanOrder, 'createdAt' | 'paidAt'>;

export function readPlanStatus({ createdAt, paidAt }: PlatformOrder, now: number): OrderStatus {
  if (paidAt) return OrderStatus.Paid;
  return now < createdAt + planOrderLife ? OrderStatus.Created : OrderStatus.Cancelled;
}

export function checkIsPayable(order: PlatformOrder, now: number): void {
  const status = readPlanStatus(order, now);
  if (status === OrderStatus.Paid) throw new ApiError(409, 'ORDER_SETTLED', '订单已经支付过了');
  if (status !== OrderStatus.Created) throw new ApiError(409, 'ORDER_EXPIRED', '订单已经失效');
}

/** The edition starts at once, or is extended if the club has it already. */
export function payPlan(db: SubscriptionDb, order: PlanOrder, now: number): void {
  checkIsPayable(order, now);
  writable(db).planOrders.put({ ...order, paidAt: now });
  extendEdition(db, order.clubId, days(findPlan(order.planId).durationDays), now);
}
