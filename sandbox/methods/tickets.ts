/*
 * Shows people their tickets and lets them pass on, give back, refund and check in tickets. The
 * order rules make the changes; the functions here look up the ticket with its order, campaign and
 * post and describe them for the app. A ticket leads to its order by orderId and to its post by
 * way of the campaign. Methods that end a ticket call the rule first and then giveUpPlace, which
 * may take the caller out of the chat group.
 */
import { PeltraService } from '#/proto/gen/peltra/peltra_pb';
import { Bundle_State, Bundle_Type, TicketInfo_State } from '#/proto/gen/peltra/ticket_pb';
import { ApiError, type Call } from '../call.ts';
import { implement } from '../rpc.ts';
import { isActive, isOver } from '../rules/campaigns.ts';
import { leaveWithoutPlace } from '../rules/chat.ts';
import {
  applyPromisedRefund,
  cancel,
  checkIn,
  giveBackTicket,
  offerTicket,
  quoteRefund,
  refundByPolicy,
  requestRefund,
} from '../rules/orders.ts';
import type { Post } from '../world/campaigns.ts';
import { type Order, OrderStatus, type Ticket } from '../world/orders.ts';
import { days, toTimestamp } from '../world/time.ts';
import { listOwnStatuses } from './campaignPeople.ts';
import { findCampaign, findPost } from './campaignState.ts';
import { describeCampaign, describePost, describePrice } from './campaigns.ts';
import { pageOf } from './paging.ts';
import { describePerson } from './profiles.ts';

const archivedAfter = days(1);

/**
 * A campaign that ended 10 hours ago isn't long over, one that ended 30 hours ago is. Tickets thus
 * stay in the current list for a day after the end.
 */
const isLongOver = ({ endsAt }: Post) => endsAt + archivedAfter < Date.now();

/** Running and future campaigns first, the next one on top, then past ones, newest first. */
const positionOf = (post: Post) => (isOver(post) ? [1, -post.endsAt] : [0, post.startsAt]);

/**
 * Covers each status that an order can have by itself. A partial refund isn't a status of the
 * order, so describeBundle works it out from the tickets.
 */
const bundleStates = {
  [OrderStatus.Created]: Bundle_State.WAIT_PAY,
  [OrderStatus.Paid]: Bundle_State.PAY_SUCCESS,
  [OrderStatus.Cancelled]: Bundle_State.CANCEL,
  [OrderStatus.Closed]: Bundle_State.REFUND,
};

const findPostOf = ({ campaignId }: Ticket, call: Call) =>
  findPost(findCampaign(campaignId, call).postId, call);

/**
 * Without a ticket, order is undefined too, so the one check covers both a missing ticket and a
 * missing order.
 */
function findTicket(id: string, { database }: Call): { ticket: Ticket; order: Order } {
  const ticket = database.tickets.get(id);
  const order = ticket && database.orders.get(ticket.orderId);
  if (!order) throw new ApiError(404, 'TICKET_NOT_FOUND', '没有找到这张票');
  return { ticket, order };
}

function describeBase(ticket: Ticket, call: Call) {
  const post = describePost(findPostOf(ticket, call), call);
  const { id, title, content, images, startTime, endTime, poi, author, tagIds } = post;
  return {
    postId: id,
    campaignId: ticket.campaignId,
    title,
    content,
    media: images,
    startTime,
    endTime,
    deadline: toTimestamp(findCampaign(ticket.campaignId, call).joinDeadline),
    poi,
    club: author,
    tagIds,
    questionnaireId: post.questionnaireId,
  };
}

/**
 * The order is passed in because callers have already looked it up along with the ticket. The
 * holder can differ from the buyer, so the two ids come from different records. If no status of
 * the caller belongs to this ticket's participation, participant stays undefined.
 */
function describeTicket(ticket: Ticket, order: Order, call: Call) {
  const holder = call.database.people.get(ticket.holderId);
  const statuses = listOwnStatuses(
    findCampaign(ticket.campaignId, call),
    findPostOf(ticket, call),
    call,
  );
  return {
    id: ticket.id,
    buyerId: order.buyerId,
    receiverId: ticket.holderId,
    user: holder && describePerson(holder, call),
    bundleId: order.id,
    orderId: order.id,
    state: ticket.state,
    campaignId: ticket.campaignId,
    campaign: describeBase(ticket, call),
    participant: statuses.find(({ participantId }) => participantId === ticket.participationId),
    isOverbook: order.isWaiting,
  };
}

function describeBundle(order: Order, ticket: Ticket, call: Call) {
  // The counts are taken from all tickets of the order, not just from the one passed in. With
  // three tickets of which one is no longer active, count is 3, received 2 and refund 1.
  const tickets = call.database.tickets.filter(({ orderId }) => orderId === order.id);
  const standing = tickets.filter(isActive);
  const post = findPostOf(ticket, call);
  // The campaign is adjusted for this ticket before it is described, so the refund terms can
  // differ from those of the campaign itself.
  const campaign = applyPromisedRefund(findCampaign(order.campaignId, call), ticket, post.startsAt);
  // Holds only while the order is still paid. For other statuses the table of bundle states
  // decides, even if some tickets are no longer active.
  const isPart = order.status === OrderStatus.Paid && standing.length < tickets.length;
  return {
    id: order.id,
    buyerId: order.buyerId,
    orderId: order.id,
    campaignId: order.campaignId,
    type: Bundle_Type.BUNDLE,
    state: isPart ? Bundle_State.PARTIAL_REFUND : bundleStates[order.status],
    count: tickets.length,
    // The buyer holds all tickets at first.
    received: standing.length,
    refund: tickets.length - standing.length,
    isOverbook: order.isWaiting,
    campaign: {
      base: describeBase(ticket, call),
      campaign: describeCampaign(campaign, post, call),
    },
  };
}

/** Removes the caller from the chat group if this was their last ticket. */
function giveUpPlace(ticketId: string, call: Call): void {
  // Call this after the ticket has been given back or refunded. Before that, the ticket would
  // still count as a place and the caller would stay in the group.
  const { campaignId } = findTicket(ticketId, call).order;
  leaveWithoutPlace(call.database, { campaignId, personId: call.person.id }, Date.now());
}

function describeFeed(ticket: Ticket, call: Call) {
  const { order } = findTicket(ticket.id, call);
  return {
    id: ticket.id,
    bundleType: Bundle_Type.BUNDLE,
    ticket: describeTicket(ticket, order, call),
    bundle: { bundle: describeBundle(order, ticket, call) },
  };
}

export const ticketMethods = implement(PeltraService, {
  listMyTicketFeed({ pagination, archived }, call) {
    const { tickets, campaigns } = call.database;
    // The order of the checks matters: the campaign must be known to exist before findPostOf looks
    // it up. The last check sorts tickets into two lists without overlap: a ticket is archived if
    // it is no longer active or its campaign is long over, and archived says which list is wanted.
    const held = tickets.filter(
      (ticket) =>
        ticket.holderId === call.person.id &&
        // Cancelled tickets were never paid.
        ticket.state !== TicketInfo_State.CANCEL &&
        // After a restart the campaign may be missing, if it was deleted from the sandbox's world.
        campaigns.get(ticket.campaignId) !== undefined &&
        (!isActive(ticket) || isLongOver(findPostOf(ticket, call))) === archived,
    );
    const { page, nextCursor } = pageOf(held, pagination, (ticket) =>
      positionOf(findPostOf(ticket, call)),
    );
    return { feeds: page.map((ticket) => describeFeed(ticket, call)), nextCursor };
  },

  transferOutTicket({ ticketId }, call) {
    // The ticket is read after the offer, so its description shows the state that the offer left
    // it in.
    const code = offerTicket(call.database, ticketId, call.person.id, Date.now());
    const { ticket, order } = findTicket(ticketId, call);
    return { ticket: describeTicket(ticket, order, call), code };
  },

  givebackTicket({ ticketId }, call) {
    giveBackTicket(call.database, ticketId, call.person.id, Date.now());
    giveUpPlace(ticketId, call);
    return {};
  },

  cancelBundleOrder({ bundleId }, call) {
    // The id of a bundle is the id of its order, as describeBundle sends it.
    cancel(call.database, bundleId, call.person.id, Date.now());
    return {};
  },

  /** Participants can check in by themselves. */
  consumeOrderByParticipatedRecord({ participantId }, call) {
    const who = { participationId: participantId, personId: call.person.id };
    checkIn(call.database, who, Date.now());
    return {};
  },

  partialRefundTicket({ ticketId, apply }, call) {
    const now = Date.now();
    // Both functions take the same arguments and return an amount. Without apply the caller only
    // gets a quote, and their place in the chat group is left alone.
    const settle = apply ? refundByPolicy : quoteRefund;
    const amount = settle(call.database, ticketId, call.person.id, now);
    if (apply) giveUpPlace(ticketId, call);
    // The remaining time is rounded down to whole seconds and never negative: 90,500 ms before the
    // start give 90, and a campaign that has begun gives 0.
    const { startsAt } = findPostOf(findTicket(ticketId, call).ticket, call);
    return {
      refundAmount: describePrice(amount),
      remainderSeconds: Math.max(Math.floor((startsAt - now) / 1000), 0),
    };
  },

  refundTickets({ bundleId, tickets, reason }, call) {
    // All tickets are checked before the first refund is requested. One ticket of another bundle
    // refuses the whole request, as does an empty list, while an unknown id ends in the 404 of
    // findTicket.
    const isOfBundle = (id: string) => findTicket(id, call).order.id === bundleId;
    if (tickets.length === 0 || !tickets.every(isOfBundle)) {
      throw new ApiError(400, 'TICKETS_MISSING', '请选择要退的票');
    }
    for (const ticketId of tickets) {
      requestRefund(call.database, { ticketId, buyerId: call.person.id, reason }, Date.now());
      giveUpPlace(ticketId, call);
    }
    return {};
  },
});
