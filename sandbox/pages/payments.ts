/*
 * Describes and settles payments for three kinds of order: club plans, coins and places in
 * campaigns. The page sends only an id, so both functions look it up among the plan orders, then
 * the coin orders, and treat anything else as a campaign order. Prices are stored in hundredths
 * and shown with two decimals, so 25600 becomes "256.00".
 */
import { findPayable, pay } from '../rules/orders.ts';
import { checkIsPayable, findPlan, payPlan } from '../rules/subscriptions.ts';
import { findCoinPlan, payCoins } from '../rules/wallet.ts';
import type { WorldDatabase } from '../world/index.ts';

/** The content of the payment pages. Everybody who has the order's id may pay for it. */
export function describePayment({ orderId }: { orderId: string }, database: WorldDatabase) {
  const planOrder = database.planOrders.get(orderId);
  if (planOrder) {
    // Runs before anything is described, so a refusal reaches the page in place of a price.
    checkIsPayable(planOrder, Date.now());
    const club = database.clubs.get(planOrder.clubId);
    return {
      title: `${club?.name}专业版 · ${findPlan(planOrder.planId).title}`,
      payee: 'Peltra',
      price: (planOrder.price / 100).toFixed(2),
    };
  }
  const coinOrder = database.coinOrders.get(orderId);
  if (coinOrder) {
    checkIsPayable(coinOrder, Date.now());
    return {
      title: `${findCoinPlan(coinOrder.planId).coins} P币`,
      payee: 'Peltra',
      price: (coinOrder.price / 100).toFixed(2),
    };
  }
  const order = findPayable(database, orderId, Date.now());
  const campaign = database.campaigns.get(order.campaignId);
  const post = database.posts.get(campaign?.postId ?? '');
  return {
    title: post?.title,
    payee: database.clubs.get(post?.clubId ?? '')?.name,
    price: (order.price / 100).toFixed(2),
  };
}

export function settlePayment({ orderId }: { orderId: string }, database: WorldDatabase) {
  const planOrder = database.planOrders.get(orderId);
  const coinOrder = database.coinOrders.get(orderId);
  // An id that no table knows ends up in pay, which has to refuse it.
  if (planOrder) payPlan(database, planOrder, Date.now());
  else if (coinOrder) payCoins(database, coinOrder, Date.now());
  else pay(database, orderId, Date.now());
  return {};
}
