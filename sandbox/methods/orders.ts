/*
 * Takes a ticket order from purchase to payment and reports on it. Payment and order details also
 * cover orders for editions and coins, so these methods look for such an order first and fall back
 * to ticket orders. Nothing here marks an order as paid: payOrder checks that it can be paid and
 * says where.
 */
import { PeltraService } from '#/proto/gen/peltra/peltra_pb';
import type { Call } from '../call.ts';
import { implement } from '../rpc.ts';
import { buy, findOwnOrder, findPayable, nameInsured } from '../rules/orders.ts';
import { checkIsPayable, readPlanStatus } from '../rules/subscriptions.ts';
import { type Order, OrderStatus } from '../world/orders.ts';
import { describePrice } from './campaigns.ts';

const listTickets = ({ id }: Order, { database }: Call) =>
  database.tickets.filter(({ orderId }) => orderId === id);

/** The buyer's participation. They may have given other tickets of the order to friends. */
function findParticipation(order: Order, call: Call): string | undefined {
  const tickets = listTickets(order, call);
  const own = tickets.find(({ holderId }) => holderId === order.buyerId);
  // Falls back to the first ticket if the buyer has kept none, and gives undefined for an order
  // without tickets.
  return (own ?? tickets[0])?.participationId;
}

/** Orders for editions and coins are paid by the same methods as tickets. */
function findOwnPlatformOrder(orderId: string, { database, person }: Call) {
  const order = database.planOrders.get(orderId) ?? database.coinOrders.get(orderId);
  // Another person's order counts as not found, so the caller goes on to findOwnOrder with the
  // same id.
  return order?.buyerId === person.id ? order : undefined;
}

export const orderMethods = implement(PeltraService, {
  joinCampaign({ campaignId, ticket, isOverbook }, call) {
    const purchase = {
      campaignId,
      buyerId: call.person.id,
      count: ticket?.count ?? 0,
      isWaiting: isOverbook,
    };
    // The tickets must exist before findParticipation looks for them, so buy comes first.
    const order = buy(call.database, purchase, Date.now());
    return {
      orderId: order.id,
      participantId: findParticipation(order, call),
      ticket: { orderId: order.id, bundleId: order.id },
      skipPay: order.status === OrderStatus.Paid,
    };
  },

  getOrderInfo({ orderId }, call) {
    const platformOrder = findOwnPlatformOrder(orderId, call);
    if (platformOrder) {
      return {
        status: readPlanStatus(platformOrder, Date.now()),
        totalPrice: describePrice(platformOrder.price),
      };
    }
    const order = findOwnOrder(call.database, orderId, call.person.id);
    const { campaignId, status, price } = order;
    return {
      status,
      campaignId,
      postId: call.database.campaigns.get(campaignId)?.postId,
      ticketNum: listTickets(order, call).length,
      totalPrice: describePrice(price),
      participantId: findParticipation(order, call),
    };
  },

  /** WeChat needs only the order. Alipay needs the URL of its payment page. */
  payOrder({ orderId, choice }, call) {
    const platformOrder = findOwnPlatformOrder(orderId, call);
    if (platformOrder) {
      checkIsPayable(platformOrder, Date.now());
    } else {
      // Must stay although its result is unused: findPayable isn't told who is asking, so
      // ownership is checked here.
      findOwnOrder(call.database, orderId, call.person.id);
      findPayable(call.database, orderId, Date.now());
    }
    if (choice.case !== 'alipayH5') return { orderId };
    const alipayH5Url = call.link(`/pages/alipay.html?orderId=${orderId}`);
    return { orderId, choice: { case: 'alipayH5', value: { alipayH5Url } } };
  },

  bindIdentityInfoIdsToOrder({ orderId, identityInfoIds }, call) {
    // The order of the ids matters, since insureNamed later gives the first id to the first ticket
    // that the buyer still holds.
    nameInsured(call.database, {
      orderId,
      buyerId: call.person.id,
      identityIds: identityInfoIds,
    });
    return {};
  },
});
