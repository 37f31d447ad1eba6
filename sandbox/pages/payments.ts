import { findPayable, pay } from '../rules/orders.ts';
import type { WorldDatabase } from '../world/index.ts';

/** What the pay pages of WeChat and Alipay name. Whoever has the order's number may pay for it. */
export function describePayment({ orderId }: { orderId: string }, database: WorldDatabase) {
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
  pay(database, orderId, Date.now());
  return {};
}
