/*
 * Carries out what people do with campaign tickets, from buying to refund or check-in, and writes
 * the news about it. An order goes from Created to Paid or Cancelled, and from Paid to Closed when
 * its last active ticket is paid back; each ticket has a state of its own. The public functions
 * check first, through helpers that throw, and then store changed copies. Steps that free places
 * while the campaign goes on call `promoteWaiting` afterwards. Nothing runs on a timer: the caller
 * passes `now`, and overdue orders keep their places until `enforceDeadlines` is called.
 */
import { randomBytes } from 'node:crypto';
import { InsurancePlanCode } from '#/proto/gen/peltra/campaign_pb';
import {
  ParticipatedRecordKind as Kind,
  ParticipantSignInStatus,
} from '#/proto/gen/peltra/participant_pb';
import { TicketInfo_State } from '#/proto/gen/peltra/ticket_pb';
import { ApiError } from '../call.ts';
import { seededRandom } from '../random.ts';
import type { Database } from '../records.ts';
import type { Campaign, Post } from '../world/campaigns.ts';
import {
  type Order,
  type OrderNews,
  OrderStatus,
  type OrderWorld,
  type Ticket,
} from '../world/orders.ts';
import { hours } from '../world/time.ts';
import {
  type CampaignDb,
  countFreePlaces,
  findTickets,
  hasBegun,
  isActive,
  isPaidFor,
  mayJoin,
} from './campaigns.ts';
import { isBlocked } from './clubs.ts';

/*
 * Rules for orders, tickets, participations and the news about them. People can only act on their own. The caller
 * checks that organisers act for their own club.
 */

const timeToPay = hours(0.5);
/** The waiting list closes this long before the start. */
const waitingEndsBefore = hours(3);

/** Write access, for the rules in this file only. */
const writable = (db: CampaignDb) => db as CampaignDb & Database<OrderWorld>;

/**
 * One purchase makes one order, with as many tickets as `count` says.
 */
export interface Purchase {
  campaignId: string;
  buyerId: string;
  count: number;
  /** Buys places on the waiting list. */
  isWaiting?: boolean;
  /**
   * Half an hour after the purchase if left out. A later start of the campaign doesn't extend it,
   * but an earlier one cuts it short.
   */
  payBy?: number;
}

/** Reserves the places until the order is paid. A free order is paid at once. */
export function buy(db: CampaignDb, purchase: Purchase, now: number): Order {
  const { campaignId, buyerId, count, isWaiting = false, payBy = now + timeToPay } = purchase;
  const campaign = findCampaign(db, campaignId);
  // Comes before the first write, so a refused purchase stores nothing.
  checkMayBuy(db, campaign, purchase, now);

  const { orders, tickets } = writable(db);
  const order = orders.put({
    id: findFreeId(orders, (attempt) => {
      // The seed is made of the campaign, the buyer and the attempt, so the same purchases give
      // the same ids again. A second order by the same buyer finds the first id in use and moves
      // on to attempt 1. Numbers of this size are exact in JavaScript and print without an
      // exponent.
      const random = seededRandom(`order ${campaignId} ${buyerId} ${attempt}`);
      return String(random.integer(1e14, 9e14));
    }),
    campaignId,
    buyerId,
    status: OrderStatus.Created,
    price: campaign.price * count,
    isWaiting,
    createdAt: now,
    payBy,
    paidAt: 0,
  });
  // One ticket for each place, with its own price, so that each can be refunded or passed on
  // alone. The tickets are RECEIVED before anybody has paid, so whether they are paid for must be
  // read from the order.
  for (let place = 1; place <= count; place++) {
    const id = `ticket-${order.id}-${place}`;
    tickets.put({
      id,
      orderId: order.id,
      campaignId,
      holderId: buyerId,
      participationId: enrol(db, { id, campaignId }, buyerId),
      state: TicketInfo_State.RECEIVED,
      price: campaign.price,
      paidBack: 0,
      code: '',
    });
  }
  // Needs the tickets to exist already, since the news that `pay` writes counts them. Returning
  // here also spares the buyer a reminder to pay nothing.
  if (order.price === 0) return pay(db, order.id, now);
  notify(db, order, { kind: Kind.P_JOIN, title: '报名还没有付款' }, now);
  return order;
}

/**
 * The order of the checks decides which refusal the buyer sees when several apply. The unpaid
 * order, for example, is reported before the lack of places that it may have caused itself.
 */
function checkMayBuy(
  db: CampaignDb,
  campaign: Campaign,
  { buyerId, count, isWaiting }: Purchase,
  now: number,
): void {
  const post = findPost(db, campaign);
  // Written as a negation so that NaN is refused too, as every comparison with it is false. A
  // fraction such as 1.5 would be charged for 1.5 places but give one ticket.
  if (!(count >= 1 && Number.isInteger(count))) throw refuse('COUNT_MISSING', '请选择购票数量');
  if (hasBegun(post, now)) throw refuse('CAMPAIGN_BEGUN', '活动已经开始或取消，不能报名');
  if (now < campaign.opensAt) throw refuse('NOT_OPEN', '报名还没有开始');
  // Both deadlines are exclusive: at that very moment it is too late.
  if (now >= (isWaiting ? findWaitingEnd(campaign, post) : campaign.joinDeadline)) {
    throw refuse('JOINING_CLOSED', '报名已截止');
  }
  checkMayJoin(db, campaign, buyerId);

  // Orders that this person paid for or still has to pay, not tickets that friends gave them.
  const own = db.orders.filter(
    (order) => order.campaignId === campaign.id && order.buyerId === buyerId,
  );
  if (own.some(({ status }) => status === OrderStatus.Created)) {
    throw refuse('ORDER_UNPAID', '你有一笔订单还没有付款，请先支付或取消');
  }
  // Counts active tickets of the buyer's orders, whoever holds them. With a limit of two, a buyer
  // who gave one ticket to a friend can buy only one more, while a refunded ticket no longer
  // counts.
  const bought = own.flatMap((order) => listTickets(db, order)).length;
  // A limit of 0 means that there is none.
  if (campaign.ticketLimit > 0 && bought + count > campaign.ticketLimit) {
    throw refuse('TICKET_LIMIT', `每人限购 ${campaign.ticketLimit} 张`);
  }
  const { free, freeToWait } = countFreePlaces(campaign, db);
  // An ordinary purchase isn't moved to the waiting list when places run out. The buyer has to ask
  // for that with `isWaiting`.
  if (count > (isWaiting ? freeToWait : free)) {
    throw refuse('NO_PLACES', isWaiting ? '候补名额不足' : '剩余名额不足');
  }
}

/**
 * `mayJoin` alone decides. The look at the block list only chooses the message. `takeTicket` uses
 * this as well, so a friend must meet the same conditions as a buyer.
 */
function checkMayJoin(db: CampaignDb, campaign: Campaign, personId: string): void {
  if (mayJoin(campaign, personId, db)) return;
  if (isBlocked(db, findPost(db, campaign).clubId, personId)) {
    throw refuse('BLOCKED_BY_CLUB', '这个俱乐部暂时不接受你的报名');
  }
  throw refuse('MEMBERS_ONLY', '仅限俱乐部成员报名');
}

/** Throws for everybody but the buyer. */
export function findOwnOrder(db: CampaignDb, orderId: string, buyerId: string): Order {
  const order = findOrder(db, orderId);
  // Somebody else's order gives the same answer as one that doesn't exist.
  if (order.buyerId !== buyerId) throw notFound('ORDER_NOT_FOUND', '没有找到这笔订单');
  return order;
}

/**
 * Replaces the whole list of identities on the order, so the caller must pass all of them each
 * time.
 */
export function nameInsured(
  db: CampaignDb,
  { orderId, buyerId, identityIds }: { orderId: string; buyerId: string; identityIds: string[] },
): void {
  writable(db).orders.put({ ...findOwnOrder(db, orderId, buyerId), identityIds });
}

/** Throws when the order is paid, cancelled or expired, or the campaign has begun. */
export function findPayable(db: CampaignDb, orderId: string, now: number): Order {
  const unpaid = findUnpaid(db, orderId);
  // Checked before the time to pay, so an order whose `payBy` lies after the start is refused
  // because the campaign has begun.
  if (hasBegun(findPost(db, findCampaign(db, unpaid.campaignId)), now)) {
    throw refuse('CAMPAIGN_BEGUN', '活动已经开始或取消，不能再付款');
  }
  // At `payBy` itself it is already too late, in line with `enforceDeadlines`, which handles an
  // order from that same moment on.
  if (now >= unpaid.payBy) throw refuse('ORDER_EXPIRED', '订单超时未支付，请重新报名');
  return unpaid;
}

/**
 * A waiting order is paid in full like any other, and gets its money back if no place becomes
 * free.
 */
export function pay(db: CampaignDb, orderId: string, now: number): Order {
  const { orders } = writable(db);
  const unpaid = findPayable(db, orderId, now);
  const order = orders.put({ ...unpaid, status: OrderStatus.Paid, paidAt: now });
  // Otherwise the buyer would keep a notice that asks for a payment already made.
  withdrawReminder(db, order);
  if (order.isWaiting) {
    notify(db, order, { kind: Kind.P_WAIT_CONFIRM, title: '正在候补等位' }, now);
    notifyClub(db, order, { kind: Kind.C_WAIT_CONFIRM, title: '报名候补' }, now);
    // A place may be free at this moment, so the order can move up at once, after the news that it
    // waits.
    promoteWaiting(db, order.campaignId, now);
    // The promotion stores a new copy of the order, so `order` may still say that it waits.
    return orders.get(orderId) ?? order;
  }
  notify(db, order, { kind: Kind.P_PAID, title: '上车成功' }, now);
  notifyClub(db, order, { kind: Kind.C_PAID, title: '报名成功' }, now);
  return order;
}

/**
 * Works only before payment. A paid order is left ticket by ticket, through the refund functions.
 */
export function cancel(db: CampaignDb, orderId: string, buyerId: string, now: number): void {
  const order = findUnpaid(db, orderId);
  if (order.buyerId !== buyerId) throw notFound('ORDER_NOT_FOUND', '没有找到这笔订单');
  release(db, order, { kind: Kind.P_CLOSE_UNPAID, title: '报名已取消' }, now);
  promoteWaiting(db, order.campaignId, now);
}

/** Cancels unpaid orders and refunds waiting ones, each at its deadline. */
export function enforceDeadlines(db: CampaignDb, now: number): void {
  // The list is complete before the first order is handled. No deadline is added during the loop,
  // because releasing or promoting an order only takes its deadline away.
  const due = db.orders
    // After a restart the campaign may be missing, if it was deleted from the sandbox's world.
    .filter(({ campaignId }) => db.campaigns.get(campaignId) !== undefined)
    .map((order) => ({ id: order.id, at: findDeadline(db, order) }))
    .filter(({ at }) => at <= now)
    .sort((first, second) => first.at - second.at);
  // In the order of the deadlines, a late call gives the same result as calls made on time: a
  // place that became free before the waiting list closed still goes to somebody who waited.
  for (const { id, at } of due) {
    const order = db.orders.get(id);
    // The orders before this one may have made room for it.
    if (!order || findDeadline(db, order) !== at) continue;
    // Only unpaid orders and paid ones that wait have a deadline, so whatever isn't Created here
    // is a paid order that got no place.
    const notice =
      order.status === OrderStatus.Created
        ? { kind: Kind.P_CLOSE_EXPIRED, title: '超时未付款，报名已取消' }
        : { kind: Kind.P_CLOSE_TEAM_NOT_CONFIRM, title: '候补没有成功' };
    // Uses the moment of the deadline, not `now`. With `now`, a call made after the waiting list
    // has closed would promote nobody for a place that became free before that.
    release(db, order, notice, at);
    promoteWaiting(db, order.campaignId, at);
  }
}

/**
 * Infinity means that nothing will end the order by itself, as with a paid order that has its
 * place. An unpaid waiting order has two limits and the earlier one counts: if the list closes in
 * ten minutes, the buyer doesn't get the full half hour.
 */
function findDeadline(db: CampaignDb, { status, isWaiting, payBy, campaignId }: Order): number {
  const isUnpaid = status === OrderStatus.Created;
  const canWait = isWaiting && (isUnpaid || status === OrderStatus.Paid);
  const campaign = findCampaign(db, campaignId);
  const post = findPost(db, campaign);
  return Math.min(
    isUnpaid ? Math.min(payBy, post.startsAt) : Number.POSITIVE_INFINITY,
    canWait ? findWaitingEnd(campaign, post) : Number.POSITIVE_INFINITY,
  );
}

/**
 * With joining closed 12 hours before the start, waiting ends then too. With joining open until
 * the start, it ends three hours before.
 */
const findWaitingEnd = ({ joinDeadline }: Campaign, { startsAt }: Post) =>
  Math.min(joinDeadline, startsAt - waitingEndsBefore);

/**
 * Gives free places to the waiting list, in the order of payment. An order gets places for all of its tickets or none.
 */
export function promoteWaiting(db: CampaignDb, campaignId: string, now: number): void {
  const campaign = findCampaign(db, campaignId);
  const post = findPost(db, campaign);
  // After this moment free places stay free, and the orders that still wait are refunded by
  // `enforceDeadlines`.
  if (post.isCalledOff || now >= findWaitingEnd(campaign, post)) return;
  const { waiting } = findTickets(campaign, db);
  // A waiting order appears once for each ticket. The Set gives it a single turn and keeps the
  // position of its first ticket.
  for (const orderId of new Set(waiting.map((ticket) => ticket.orderId))) {
    const order = db.orders.get(orderId);
    // An order that isn't paid can't move up, even if it was made before the others.
    if (order?.status !== OrderStatus.Paid) continue;
    // Counted again for each order, since the one before may have used the places. Skipping
    // instead of stopping lets a later, smaller order in: with one free place, an order of two is
    // passed over and the next order of one gets it.
    if (listTickets(db, order).length > countFreePlaces(campaign, db).free) continue;
    writable(db).orders.put({ ...order, isWaiting: false });
    notify(db, order, { kind: Kind.P_CONFIRMED, title: '候补成功，已上车' }, now);
    notifyClub(db, order, { kind: Kind.C_CONFIRMED, title: '候补上车' }, now);
  }
}

/** The part of the price that is refunded without asking the organiser. Undefined when they must be asked. */
export function findRefundPercent(
  { quitDeadline, refundTiers }: Pick<Campaign, 'quitDeadline' | 'refundTiers'>,
  startsAt: number,
  now: number,
): number | undefined {
  // From the start on the policy gives nothing, not even 0 percent, and the callers must handle
  // undefined.
  if (now >= startsAt) return undefined;
  // From the deadline on, the tier with the most hours decides. With 20 percent for 24 hours and
  // 50 for 48, the buyer gets 50 even one hour before the start. Without tiers the result is
  // undefined. Sorting a copy leaves the campaign's own list as it was.
  if (now < quitDeadline) return 100;
  // The earliest tier applies until the start, as the campaign's page says.
  return [...refundTiers].sort((a, b) => b.hoursBefore - a.hoursBefore)[0]?.refundPercent;
}

/**
 * Returns the campaign with the refund that was promised to the buyer of this ticket: an earlier start of the campaign
 * doesn't reduce it. The policy counts in whole hours, so both parts are rounded in the buyer's favour.
 */
export function applyPromisedRefund(
  campaign: Campaign,
  { promisedUntil = 0 }: Ticket,
  startsAt: number,
) {
  // Without a promise, or with one that the current policy already covers, the campaign's own
  // terms apply.
  if (promisedUntil <= campaign.quitDeadline) return campaign;
  // Fewer hours before the start mean a later deadline. A promise until 11.5 hours before the
  // start becomes 11 hours. One that reaches past the new start would be negative and becomes 0,
  // which is a full refund until the campaign begins.
  const hoursLeft = Math.max(0, Math.floor((startsAt - promisedUntil) / hours(1)));
  // No tier may reach back further than the new deadline, so a tier of 24 hours becomes one of 11
  // in the same example. The percentages stay.
  const refundTiers = campaign.refundTiers.map(({ hoursBefore, refundPercent }) => ({
    hoursBefore: Math.min(hoursBefore, hoursLeft),
    refundPercent,
  }));
  // A copy for calculating with. It must not be stored, as it holds for one ticket only.
  return { ...campaign, quitDeadline: startsAt - hours(hoursLeft), refundTiers };
}

/** Tells the participants about the new start. They keep their deadline for a full refund. */
export function moveStart(db: CampaignDb, campaign: Campaign, now: number): void {
  // The caller must pass the campaign with its old `quitDeadline`, because that is the promise
  // being recorded. After several moves the latest deadline of them all is kept on the ticket.
  const { taken, waiting } = findTickets(campaign, db);
  const held = [...taken, ...waiting].map((ticket) =>
    writable(db).tickets.put({
      ...ticket,
      promisedUntil: Math.max(ticket.promisedUntil ?? 0, campaign.quitDeadline),
    }),
  );
  const title = '活动时间有变化';
  for (const orderId of new Set(held.map((ticket) => ticket.orderId))) {
    const order = findOrder(db, orderId);
    const tickets = held.filter((ticket) => ticket.orderId === orderId);
    // A ticket that was passed on concerns the buyer and the friend. The Set keeps a buyer who
    // still holds a ticket from being told twice.
    for (const personId of new Set([order.buyerId, ...tickets.map(({ holderId }) => holderId)])) {
      notify(db, order, { kind: Kind.P_CUSTOM, title, tickets, personId }, now);
    }
  }
}

/** The refund that the policy gives for a ticket now, in fen. */
export function quoteRefund(
  db: CampaignDb,
  ticketId: string,
  buyerId: string,
  now: number,
): number {
  const { ticket, order } = findOwnTicket(db, ticketId, buyerId);
  const campaign = findCampaign(db, ticket.campaignId);
  const { startsAt } = findPost(db, campaign);
  const promised = applyPromisedRefund(campaign, ticket, startsAt);
  // Nobody pays for having waited, so a waiting order is refunded in full without regard to the
  // tiers.
  const percent = order.isWaiting ? 100 : findRefundPercent(promised, startsAt, now);
  if (percent === undefined) throw refuse('NO_POLICY', '现在退票需要和主理人协商');
  // Multiplies before dividing and rounds to a whole fen: half of 4999 is 2499.5, which becomes
  // 2500.
  return Math.round((ticket.price * percent) / 100);
}

/** Gives the ticket up for the refund of the policy. */
export function refundByPolicy(
  db: CampaignDb,
  ticketId: string,
  buyerId: string,
  now: number,
): number {
  // Throws before anything is stored if the organiser would have to be asked. For the same `now`,
  // the amount is the one that the buyer was quoted.
  const amount = quoteRefund(db, ticketId, buyerId, now);
  leave(db, findOwnTicket(db, ticketId, buyerId), amount, now);
  return amount;
}

/** Refunds the full price at once before the deadline. After it, the organiser is asked. */
export function requestRefund(
  db: CampaignDb,
  { ticketId, buyerId, reason }: { ticketId: string; buyerId: string; reason: string },
  now: number,
): void {
  const own = findOwnTicket(db, ticketId, buyerId);
  const { ticket, order } = own;
  const campaign = findCampaign(db, ticket.campaignId);
  const { quitDeadline } = applyPromisedRefund(campaign, ticket, findPost(db, campaign).startsAt);
  // Unlike `refundByPolicy`, this never uses the tiers. It is about the full price, which is
  // either paid back here or left to the organiser.
  if (order.isWaiting || now < quitDeadline) {
    leave(db, own, ticket.price, now);
    return;
  }
  // This state blocks check-in, passing on and another request until the organiser answers.
  // Clearing the code also ends an open offer to a friend.
  writable(db).tickets.put({ ...ticket, state: TicketInfo_State.REFUNDING, code: '' });
  // The request must name this very ticket, since the news stores the participation of the first
  // ticket in the list and `answerRefund` finds the ticket by it. The default list would name the
  // first ticket of the order.
  const tickets = [ticket];
  notify(db, order, { kind: Kind.P_APPLY_REFUND, title: '已申请退款', tickets }, now);
  notifyClub(db, order, { kind: Kind.C_APPLY_REFUND, title: '申请退款', reason, tickets }, now);
}

/** `requestId` is the id of the news that asked the organiser. */
export function answerRefund(
  db: CampaignDb,
  { requestId, isAgreed, reason }: { requestId: string; isAgreed: boolean; reason: string },
  now: number,
): void {
  const request = db.orderNews.get(requestId);
  const ticket = db.tickets.find(
    ({ participationId }) => participationId === request?.participationId,
  );
  // An answered request keeps its id but has another kind, so a second answer ends here, as does
  // an unknown id.
  if (request?.kind !== Kind.C_APPLY_REFUND || !ticket) {
    throw refuse('REQUEST_ANSWERED', '这条申请已经处理过了');
  }
  const order = findOrder(db, ticket.orderId);
  const tickets = [ticket];
  if (isAgreed) {
    // Always the full price. This also closes the request, because the ticket is still REFUNDING
    // when it is passed in.
    const paidBack = payBack(db, ticket, ticket.price);
    const title = '主理人同意了退款';
    notify(db, order, { kind: Kind.P_AGREE_REFUND, title, tickets, paidBack }, now);
    promoteWaiting(db, order.campaignId, now);
    return;
  }
  // Consent needs no reason, a refusal does. The check comes before the first write, so the
  // request stays open.
  if (!reason.trim()) throw refuse('REASON_MISSING', '请填写拒绝理由');
  // The ticket can be used again, but an offer that the request ended doesn't come back. The buyer
  // needs a new code for that.
  writable(db).tickets.put({ ...ticket, state: TicketInfo_State.RECEIVED });
  closeRequest(db, ticket, { kind: Kind.C_REFUSE_REFUND, title: '的退款已拒绝' });
  const title = '主理人没有同意退款';
  notify(db, order, { kind: Kind.P_REFUSE_REFUND, title, reason, tickets }, now);
}

/** Includes tickets on the waiting list. Throws when the person has none. */
export function listTicketsOf(db: CampaignDb, campaignId: string, personId: string): Ticket[] {
  const { taken, waiting } = findTickets(findCampaign(db, campaignId), db);
  // Goes by the holder. A buyer who passed on their only ticket is no participant here, but the
  // friend is.
  const held = [...taken, ...waiting].filter(({ holderId }) => holderId === personId);
  if (held.length === 0) throw notFound('PARTICIPANT_NOT_FOUND', 'TA已经不在活动里了');
  return held;
}

/** Reminds a participant to show their tickets at the start. */
export function remindToSignIn(
  db: CampaignDb,
  { campaignId, personId }: { campaignId: string; personId: string },
  now: number,
): void {
  // Leaves out tickets that are used, unpaid, waiting or under a refund request, because `checkIn`
  // would refuse them.
  const tickets = listTicketsOf(db, campaignId, personId).filter(
    (ticket) =>
      ticket.state === TicketInfo_State.RECEIVED &&
      isPaidFor(ticket, db) &&
      !findOrder(db, ticket.orderId).isWaiting,
  );
  const [first] = tickets;
  if (!first) throw refuse('NOTHING_TO_SIGN', 'TA没有要验的票了');
  const { participations } = writable(db);
  for (const { participationId } of tickets) {
    const participation = participations.get(participationId);
    if (participation) {
      participations.put({ ...participation, signIn: ParticipantSignInStatus.REMINDED });
    }
  }
  // One notice covers all the tickets, even from several orders, and is filed under the order of
  // the first. `personId` sends it to the holder, who may not be the buyer.
  const notice = { kind: Kind.P_CUSTOM, title: '主理人提醒你验票', tickets, personId };
  notify(db, findOrder(db, first.orderId), notice, now);
}

/** Removes a participant, with a full refund. */
export function removeParticipant(
  db: CampaignDb,
  { campaignId, personId, reason }: { campaignId: string; personId: string; reason: string },
  now: number,
): void {
  const all = listTicketsOf(db, campaignId, personId);
  // Somebody who used one ticket and holds another unused one loses only the unused one.
  const held = all.filter(({ state }) => state !== TicketInfo_State.USED);
  if (held.length === 0) throw refuse('TICKET_USED', 'TA已经验过票，不能移出了');
  // A person can hold tickets from their own order and from friends' orders, and each order has
  // its own buyer to refund and tell. An unpaid order can't have been passed on, so `release` may
  // cancel it as a whole.
  for (const orderId of new Set(held.map((ticket) => ticket.orderId))) {
    const tickets = held.filter((ticket) => ticket.orderId === orderId);
    const order = findOrder(db, orderId);
    const title = order.buyerId === personId ? '已被移出活动' : '转赠的票已被主理人取消';
    release(db, order, { kind: Kind.P_KICKED, title, reason, tickets }, now);
  }
  // Runs once after all orders are released. Two places freed from two different orders can then
  // go to one waiting order of two.
  promoteWaiting(db, campaignId, now);
}

/** Refunds all tickets in full, also those that were checked in. */
export function refundAllTickets(db: CampaignDb, postId: string, now: number): void {
  const campaignIds = db.campaigns.filter((one) => one.postId === postId).map(({ id }) => id);
  const notice = { kind: Kind.P_CLOSE_TEAM_CANCEL, title: '活动已取消' };
  for (const order of db.orders.filter(({ campaignId }) => campaignIds.includes(campaignId))) {
    // Orders without active tickets were settled earlier, and their buyers would get a second
    // notice. Nobody is promoted in between, as the waiting orders are refunded too.
    if (listTickets(db, order).length > 0) release(db, order, notice, now);
  }
}

/** Returns the code with which a friend can take the ticket. The buyer keeps it until then. */
export function offerTicket(
  db: CampaignDb,
  ticketId: string,
  buyerId: string,
  now: number,
): string {
  const { ticket, order } = findOwnTicket(db, ticketId, buyerId);
  checkMayPassOn(db, ticket, now);
  if (order.isWaiting) throw refuse('STILL_WAITING', '候补成功后才能转赠');
  // A new code would make the one that was already sent useless.
  if (ticket.code) return ticket.code;
  // Random and not derived like the ids, since whoever knows the code can take the ticket. Nine
  // bytes give exactly 12 characters, without padding.
  return writable(db).tickets.put({ ...ticket, code: randomBytes(9).toString('base64url') }).code;
}

export function takeTicket(db: CampaignDb, code: string, friendId: string, now: number): Ticket {
  // Tickets that aren't on offer have an empty code, so without the first condition an empty code
  // would match one of them.
  const ticket = db.tickets.find((one) => one.code !== '' && one.code === code);
  if (!ticket) throw notFound('TICKET_TAKEN', '这张票已被领取或收回');
  checkMayPassOn(db, ticket, now);
  if (ticket.holderId === friendId) throw refuse('OWN_TICKET', '不能领取自己转赠的票');
  checkMayJoin(db, findCampaign(db, ticket.campaignId), friendId);
  // Clears the code, so the first friend who uses it gets the ticket.
  const taken = handOver(db, ticket, friendId);
  const order = findOrder(db, ticket.orderId);
  const tickets = [taken];
  notify(db, order, { kind: Kind.P_CUSTOM, title: '朋友领取了你转赠的票', tickets }, now);
  // `personId` makes the friend the subject of the next two notices. In `notify` it also makes
  // them the reader, while `notifyClub` still sends its own to the club.
  const friend = { personId: friendId, tickets };
  notify(db, order, { ...friend, kind: Kind.P_CONFIRMED, title: '上车成功' }, now);
  notifyClub(db, order, { ...friend, kind: Kind.C_CUSTOM, title: '领取了朋友转赠的票' }, now);
  return taken;
}

/** Returns a ticket from a friend to its buyer. */
export function giveBackTicket(db: CampaignDb, ticketId: string, friendId: string, now: number) {
  const { ticket, order } = findHeldTicket(db, ticketId, friendId);
  if (order.buyerId === friendId) throw refuse('OWN_TICKET', '这张票不是朋友转赠的');
  checkMayPassOn(db, ticket, now);
  // The buyer gets back their earlier participation, along with a policy that was stored in it.
  const tickets = [handOver(db, ticket, order.buyerId)];
  notify(db, order, { kind: Kind.P_CUSTOM, title: '朋友退回了你转赠的票', tickets }, now);
  const returned = { kind: Kind.C_CUSTOM, title: '退回了朋友转赠的票', personId: friendId };
  notifyClub(db, order, { ...returned, tickets }, now);
}

function checkMayPassOn(db: CampaignDb, { campaignId }: Ticket, now: number): void {
  if (hasBegun(findPost(db, findCampaign(db, campaignId)), now)) {
    throw refuse('CAMPAIGN_BEGUN', '活动已经开始');
  }
}

/**
 * The ticket stays in its order, with the same id and price, so refunds still go to the buyer. The
 * participation of the former holder is kept, but the ticket no longer points to it.
 */
const handOver = (db: CampaignDb, ticket: Ticket, holderId: string): Ticket =>
  writable(db).tickets.put({
    ...ticket,
    holderId,
    participationId: enrol(db, ticket, holderId),
    code: '',
  });

/** Marks the ticket as used, so the organiser gets the money. */
export function checkIn(
  db: CampaignDb,
  { participationId, personId }: { participationId: string; personId: string },
  now: number,
): void {
  // The ticket names the participation of its current holder only. One from before the ticket was
  // passed on therefore finds no ticket, and the check that follows refuses it.
  const named = db.tickets.find((ticket) => ticket.participationId === participationId);
  const { ticket, order } = findHeldTicket(db, named?.id ?? '', personId);
  if (order.isWaiting) throw refuse('STILL_WAITING', '候补成功后才能验票');
  const { tickets, participations } = writable(db);
  // A used ticket can't be returned, passed on or removed any more. Only `refundAllTickets` still
  // pays it back.
  tickets.put({ ...ticket, state: TicketInfo_State.USED, code: '' });
  const participation = participations.get(participationId);
  if (participation) {
    participations.put({ ...participation, signIn: ParticipantSignInStatus.SIGNED });
  }
  const news = { kind: Kind.C_P_CONFIRMED, title: '已验票', personId };
  notifyClub(db, order, { ...news, tickets: [ticket] }, now);
}

/** Stores the policy for the current holder of the ticket. It replaces an older one. */
export function insure(
  db: CampaignDb,
  {
    participationId,
    personId,
    policyNo,
  }: Record<'participationId' | 'personId' | 'policyNo', string>,
  now: number,
): void {
  const named = db.tickets.find((ticket) => ticket.participationId === participationId);
  const { ticket, order } = findHeldTicket(db, named?.id ?? '', personId);
  const campaign = findCampaign(db, ticket.campaignId);
  if (campaign.insurancePlan === InsurancePlanCode.WITH_OUT) {
    throw refuse('NO_INSURANCE', '这个活动不含保险');
  }
  if (order.isWaiting) throw refuse('STILL_WAITING', '候补成功后才能领取保障');
  if (hasBegun(findPost(db, campaign), now)) {
    throw refuse('CAMPAIGN_BEGUN', '活动已经开始，不能再投保');
  }
  const { participations } = writable(db);
  // The policy is kept with the participation and not with the ticket, so it doesn't go over to a
  // friend who takes the ticket later.
  const participation = participations.get(participationId);
  if (participation) participations.put({ ...participation, policyNo });
}

/** `readerId` is the id of a person, or of a club for all its staff. */
export function readNews(db: CampaignDb, readerId: string, now: number): void {
  // News dated after `now` stays unread.
  const unread = db.orderNews.filter(
    (news) => news.readerId === readerId && !news.isRead && news.createdAt <= now,
  );
  for (const news of unread) writable(db).orderNews.put({ ...news, isRead: true });
}

/**
 * What differs from one piece of news to the next. `notify` takes the rest from the order.
 */
interface Notice {
  kind: Kind;
  title: string;
  reason?: string;
  /** The tickets that the notice is about. By default all of the order. */
  tickets?: readonly Ticket[];
  /** In fen. */
  paidBack?: number;
  /** The person that the notice is about. By default the buyer. */
  personId?: string;
}

function notify(
  db: CampaignDb,
  order: Order,
  notice: Notice,
  now: number,
  readerId?: string,
): void {
  // The person is the subject and, unless a reader is given, also the one who reads it.
  const { kind, title, reason, paidBack = 0, personId = order.buyerId } = notice;
  // The default sees active tickets only. A caller that has just cancelled or refunded tickets
  // must pass them, or the news would count none.
  const { tickets = listTickets(db, order) } = notice;
  const { orderNews } = writable(db);
  // A reminder to pay has a fixed id, so that it can be found and removed later. All other news
  // gets the next unused number of its order.
  orderNews.put({
    id:
      kind === Kind.P_JOIN
        ? reminderIdOf(order)
        : findFreeId(orderNews, (attempt) => `news-${order.id}-${attempt}`),
    readerId: readerId ?? personId,
    kind,
    title,
    orderId: order.id,
    personId,
    participationId: tickets[0]?.participationId ?? '',
    ticketCount: tickets.length,
    price: tickets.reduce((sum, { price }) => sum + price, 0),
    paidBack,
    reason,
    createdAt: now,
    isRead: false,
  });
}

/**
 * The club becomes the reader, while the news is still about the participant.
 */
function notifyClub(db: CampaignDb, order: Order, notice: Notice, now: number): void {
  const { clubId } = findPost(db, findCampaign(db, order.campaignId));
  notify(db, order, notice, now, clubId);
}

const reminderIdOf = ({ id }: Order) => `news-${id}-unpaid`;

const withdrawReminder = (db: CampaignDb, order: Order) =>
  writable(db).orderNews.remove(reminderIdOf(order));

/** Cancels the tickets, refunds them in full, and tells the buyer and all holders. */
function release(db: CampaignDb, order: Order, notice: Notice, now: number): void {
  // Read before the tickets change, because afterwards they are no longer active and their holders
  // couldn't be found.
  const { tickets = listTickets(db, order) } = notice;
  let paidBack = 0;
  // An unpaid order is cancelled as a whole, and 0 is reported as paid back.
  if (order.status === OrderStatus.Created) cancelUnpaid(db, order);
  else for (const ticket of tickets) paidBack += payBack(db, ticket, ticket.price);
  // The buyer sees the whole sum. For two tickets of 4950, one of them with a friend, the buyer's
  // notice says 9900 and the friend's says 0.
  notify(db, order, { ...notice, tickets, paidBack }, now);
  for (const personId of new Set(tickets.map(({ holderId }) => holderId))) {
    if (personId !== order.buyerId) notify(db, order, { ...notice, tickets, personId }, now);
  }
}

function cancelUnpaid(db: CampaignDb, order: Order): void {
  const { orders, tickets } = writable(db);
  for (const ticket of listTickets(db, order)) {
    tickets.put({ ...ticket, state: TicketInfo_State.CANCEL });
  }
  orders.put({ ...order, status: OrderStatus.Cancelled });
  // Withdrawn here, so `release` can then write the final notice without the reminder beside it.
  withdrawReminder(db, order);
}

/**
 * Gives up a single ticket, while the others of the order stay valid. The callers have checked the
 * ticket and worked out the amount.
 */
function leave(
  db: CampaignDb,
  { ticket, order }: { ticket: Ticket; order: Order },
  amount: number,
  now: number,
): void {
  const about = { tickets: [ticket], paidBack: payBack(db, ticket, amount) };
  const [told, toldToClub] = order.isWaiting ? ['已取消候补', '取消了候补'] : ['已下车', '下车了'];
  notify(db, order, { ...about, kind: Kind.P_QUIT, title: told }, now);
  notifyClub(db, order, { ...about, kind: Kind.C_AGREE_REFUND, title: toldToClub }, now);
  // Must follow `payBack`, since the place is free only when the ticket is no longer active.
  promoteWaiting(db, order.campaignId, now);
}

function payBack(db: CampaignDb, ticket: Ticket, amount: number): number {
  const { orders, tickets } = writable(db);
  // Depends on the state that the caller passes in, so the ticket must be as it was before the
  // refund. Closing the request here covers every way of paying back, such as when the campaign is
  // called off while a request is open.
  if (ticket.state === TicketInfo_State.REFUNDING) {
    closeRequest(db, ticket, { kind: Kind.C_AGREE_REFUND, title: '的退款已同意' });
  }
  // For a free ticket 0 is the whole price, so its refund counts as full.
  const isPart = amount < ticket.price;
  const state = isPart ? TicketInfo_State.PARTIAL_REFUND : TicketInfo_State.REFUND;
  tickets.put({ ...ticket, state, paidBack: amount, code: '' });
  const order = findOrder(db, ticket.orderId);
  // Looks after the ticket is stored. An order of two stays Paid when the first ticket is returned
  // and closes with the second.
  if (listTickets(db, order).length === 0) orders.put({ ...order, status: OrderStatus.Closed });
  return amount;
}

/** Replaces the request in the news of the staff by its result. */
function closeRequest(
  db: CampaignDb,
  { participationId }: Ticket,
  ending: Pick<OrderNews, 'kind' | 'title'>,
): void {
  const { orderNews } = writable(db);
  // At most one request is open for a participation, because a ticket with an open request can't
  // be given another.
  const request = orderNews.find(
    (news) => news.kind === Kind.C_APPLY_REFUND && news.participationId === participationId,
  );
  // Keeps the id and the date but changes the kind, which is how `answerRefund` knows that it was
  // answered. Staff have nothing left to do, so it counts as read.
  if (request) orderNews.put({ ...request, ...ending, isRead: true });
}

/** A ticket has one participation for each person who has ever held it. */
function enrol(
  db: CampaignDb,
  ticket: Pick<Ticket, 'id' | 'campaignId'>,
  personId: string,
): string {
  const id = `participation-${ticket.id}-${personId}`;
  const { participations } = writable(db);
  const signIn = ParticipantSignInStatus.UN_REMIND;
  // Somebody who gets a ticket back keeps their old record. Writing a new one would erase their
  // policy number.
  if (!participations.get(id)) {
    participations.put({ id, campaignId: ticket.campaignId, personId, policyNo: '', signIn });
  }
  return id;
}

/**
 * Cancelled and refunded tickets are left out. The ticket limit, the size of a waiting order and
 * the closing of an order all build on this.
 */
const listTickets = ({ tickets }: CampaignDb, { id }: Order): Ticket[] =>
  tickets.filter((ticket) => ticket.orderId === id && isActive(ticket));

/**
 * Any other state that ends a ticket, such as a refund, gets the general message in
 * `findHeldTicket`.
 */
const stuckTickets: Partial<Record<TicketInfo_State, string>> = {
  [TicketInfo_State.USED]: '这张票已经用过了',
  [TicketInfo_State.REFUNDING]: '退款申请还在等主理人处理',
};

/** Throws unless the ticket is paid and unused, and has no open refund request. */
function findHeldTicket(db: CampaignDb, ticketId: string, holderId: string) {
  const ticket = db.tickets.get(ticketId);
  if (ticket?.holderId !== holderId) throw notFound('TICKET_NOT_FOUND', '没有找到这张票');
  const order = findOrder(db, ticket.orderId);
  // Has to be asked of the order: the ticket itself is RECEIVED from the purchase on, so its state
  // wouldn't show that it is unpaid.
  if (order.status === OrderStatus.Created) throw refuse('ORDER_UNPAID', '这张票还没有付款');
  if (ticket.state !== TicketInfo_State.RECEIVED) {
    throw refuse('TICKET_SPENT', stuckTickets[ticket.state] ?? '这张票已经失效');
  }
  return { ticket, order };
}

/** Only the buyer may return a ticket or pass it on, not a friend who got it. */
function findOwnTicket(db: CampaignDb, ticketId: string, buyerId: string) {
  const held = findHeldTicket(db, ticketId, buyerId);
  // Reached by a friend who holds the ticket. A buyer who passed it on fails one step earlier, as
  // they no longer hold it.
  if (held.order.buyerId !== buyerId) throw refuse('GIFT_TICKET', '朋友转赠的票只能退回给朋友');
  return held;
}

function findOrder({ orders }: CampaignDb, id: string): Order {
  const order = orders.get(id);
  if (!order) throw notFound('ORDER_NOT_FOUND', '没有找到这笔订单');
  return order;
}

function findUnpaid(db: CampaignDb, id: string): Order {
  const order = findOrder(db, id);
  // Paid, cancelled and closed orders all end here, so a second payment or a late cancellation
  // changes nothing.
  if (order.status !== OrderStatus.Created) {
    throw refuse('ORDER_SETTLED', '这笔订单已经支付或取消了');
  }
  return order;
}

function findCampaign({ campaigns }: CampaignDb, id: string): Campaign {
  const campaign = campaigns.get(id);
  if (!campaign) throw notFound('CAMPAIGN_NOT_FOUND', '没有找到这个活动');
  return campaign;
}

function findPost({ posts }: CampaignDb, { postId }: Campaign): Post {
  const post = posts.get(postId);
  if (!post) throw notFound('POST_NOT_FOUND', '没有找到这个活动');
  return post;
}

/** Ids are deterministic: at each start, the changes on disk must match the orders that the world begins with. */
function findFreeId(records: { get(id: string): unknown }, idOf: (attempt: number) => string) {
  // Ends only if `idOf` gives a new id for each attempt. Both callers put the attempt into the id
  // or its seed.
  for (let attempt = 0; ; attempt++) {
    const id = idOf(attempt);
    if (!records.get(id)) return id;
  }
}

/**
 * Status 409 stands for a rule that forbids the action now, and 404 below for a record that is
 * missing or belongs to somebody else.
 */
const refuse = (code: string, message: string) => new ApiError(409, code, message);
const notFound = (code: string, message: string) => new ApiError(404, code, message);
