/*
 * Lets a person buy coins and spend them on goods. Buying takes two steps: `orderCoins` creates an
 * unpaid order, and `payCoins` marks it as paid and credits the keeper. Whether an order is open,
 * paid or expired is not stored but worked out from its times, by the functions shared with plan
 * orders.
 */
import { randomInt } from 'node:crypto';
import { Status } from '#/proto/gen/shelves_pb';
import { ApiError } from '../call.ts';
import type { Database, ReadonlyDatabase } from '../records.ts';
import { OrderStatus } from '../world/orders.ts';
import type { Keeper, PetWorld } from '../world/pets.ts';
import {
  type CoinOrder,
  type CoinPlan,
  coinPlans,
  goods,
  type ShelvesWorld,
} from '../world/shelves.ts';
import { findKeeper, packItems } from './pets.ts';
import { checkIsPayable, readPlanStatus } from './subscriptions.ts';

/* Rules for coins. Amounts are whole hundredths of a coin. */

type WalletDb = ReadonlyDatabase<PetWorld & ShelvesWorld>;

/** Write access, for the rules in this file only. */
const writable = (db: WalletDb) => db as Database<PetWorld & ShelvesWorld>;

interface Exchange {
  personId: string;
  goodsId: string;
  /** The number of bundles. */
  count: number;
}

export function exchangeCoins(db: WalletDb, { personId, goodsId, count }: Exchange): Keeper {
  const chosen = goods.find(({ id }) => id === goodsId);
  // An unknown id leaves `chosen` undefined, so it fails here with the same error as goods that
  // are not released.
  if (chosen?.status !== Status.RELEASED) {
    throw new ApiError(404, 'GOODS_NOT_FOUND', '这件商品现在买不到');
  }
  // Stops fractions and NaN, and also negative counts, which would raise the balance below.
  if (!(Number.isInteger(count) && count >= 1)) {
    throw new ApiError(400, 'BAD_COUNT', '至少要买一份');
  }
  const keeper = findKeeper(db, personId);
  // With 1000 in the balance and a price of 250, a count of 3 leaves 250. A count of 4 leaves
  // exactly 0, which is allowed.
  const coins = keeper.coins - chosen.price * count;
  if (coins < 0) throw new ApiError(409, 'COINS_TOO_LOW', 'P币余额不足');
  const items = { [chosen.item.id]: chosen.bundleCount * count };
  return writable(db).keepers.put({ ...packItems(keeper, items), coins });
}

export function findCoinPlan(planId: string): CoinPlan {
  const plan = coinPlans.find(({ id }) => id === planId);
  if (!plan) throw new ApiError(404, 'PLAN_NOT_FOUND', '这个充值套餐已经下架了');
  return plan;
}

/** Idempotent: a retry after a lost answer returns the unpaid order, so nobody pays twice. */
export function orderCoins(db: WalletDb, buyerId: string, planId: string, now: number): CoinOrder {
  const { id, price } = findCoinPlan(planId);
  const waiting = db.coinOrders.find(
    (order) =>
      order.buyerId === buyerId &&
      order.planId === id &&
      readPlanStatus(order, now) === OrderStatus.Created,
  );
  if (waiting) return waiting;
  return writable(db).coinOrders.put({
    id: `8${randomInt(1e14, 2e14)}`,
    buyerId,
    planId: id,
    price,
    createdAt: now,
    paidAt: 0,
  });
}

export function payCoins(db: WalletDb, order: CoinOrder, now: number): void {
  // This comes first because it throws for a paid order, so one order can't credit its coins
  // twice.
  checkIsPayable(order, now);
  const { coinOrders, keepers } = writable(db);
  coinOrders.put({ ...order, paidAt: now });
  const keeper = findKeeper(db, order.buyerId);
  // The plan counts whole coins and the balance counts hundredths: a plan of 60 coins adds 6000.
  keepers.put({ ...keeper, coins: keeper.coins + findCoinPlan(order.planId).coins * 100 });
}
