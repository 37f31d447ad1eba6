/*
 * Fills the campaigns of the initial world with orders, tickets, participations and news. For each
 * scheduled post, createOrders sets up a small database, and sellPlaces plans the purchases of
 * each group and runs them through the order rules. After that come the wallet orders and the
 * reading of the news, and the results are copied into one OrderWorld. The time at which a post
 * was added serves as the present for all its orders.
 */
import { type Random, seededRandom } from '../random.ts';
import { Collection, type StoredRecord } from '../records.ts';
import { type CampaignDb, findTickets, isOver, mayJoin } from '../rules/campaigns.ts';
import { isManaging } from '../rules/clubs.ts';
import { buy, checkIn, type Purchase, pay, readNews, requestRefund } from '../rules/orders.ts';
import type { GroupPlan, PostPlan } from './campaignPlans.ts';
import { visitors } from './campaignShowcase.ts';
import type { Campaign, CampaignWorld, Post, ScheduledPost } from './campaigns.ts';
import type { ClubWorld } from './clubs.ts';
import { fillWallet } from './fullWallet.ts';
import {
  type Order,
  type OrderNews,
  OrderStatus,
  type OrderWorld,
  type Participation,
  type Ticket,
} from './orders.ts';
import type { Person } from './people.ts';
import { hours } from './time.ts';

/**
 * Wraps records in a Collection whose callback does nothing. Without an argument the collection
 * starts empty.
 */
const hold = <T extends StoredRecord>(records: readonly T[] = []) =>
  new Collection(records, () => {});

/** Creates the orders of the initial world by the same rules as all later ones. */
export function createOrders(
  people: readonly Person[],
  { clubStaff, clubMembers, clubBlocks }: ClubWorld,
  { posts, campaigns }: CampaignWorld,
  schedule: readonly ScheduledPost[],
): OrderWorld {
  const visitorIds = people
    .filter(({ nickname }) => visitors.includes(nickname))
    .map(({ id }) => id);
  const members = hold(clubMembers);
  const blocks = hold(clubBlocks);
  const world: OrderWorld = { orders: [], tickets: [], participations: [], orderNews: [] };

  // Clubs with open refund requests also have unread news, so that there are clubs with and without.
  const askedClubs = schedule
    .filter(({ plan }) => plan.groups.some(({ refundsAsked }) => refundsAsked))
    .map(({ plan }) => plan.club);

  for (const { plan, planId, addedAt: now } of schedule) {
    const post = posts.find(({ id }) => id === plan.id);
    if (!post) throw new Error(`Nobody has made the post ${plan.id}`);
    const staff = clubStaff.filter(
      ({ clubId, role }) => clubId === post.clubId && isManaging(role),
    );
    // Visitors are kept out of the guests even if the plan doesn't use them, as planPurchases adds
    // them separately. Managing staff don't buy places in their own club's campaigns as guests.
    const known = [...visitorIds, ...staff.map(({ personId }) => personId)];
    const strangers = people.map(({ id }) => id).filter((id) => !known.includes(id));
    const random = seededRandom(`orders ${plan.id}`);
    const crowd = {
      visitorIds: plan.visitors ? visitorIds : [],
      guests: random.sample(strangers, strangers.length),
      random,
    };

    // One small database for each post is faster than one for all.
    const groups = campaigns.filter(({ postId }) => postId === plan.id);
    // Members and blocks are shared by all posts, whereas orders, tickets, participations and news
    // start empty for each one.
    const db = {
      posts: hold([post]),
      campaigns: hold(groups),
      clubMembers: members,
      clubBlocks: blocks,
      orders: hold<Order>(),
      tickets: hold<Ticket>(),
      participations: hold<Participation>(),
      orderNews: hold<OrderNews>(),
    };
    // Campaigns and planned groups are matched by position, so both lists must have the same
    // order. A campaign without a planned group sells nothing here.
    for (const [index, campaign] of groups.entries()) {
      const group = plan.groups[index];
      if (group) sellPlaces(db, campaign, post, { plan, group, crowd }, now);
    }
    fillWallet(db, { post, planId }, people);
    // The first refund request of a group is one hour old. Reading only up to six hours ago leaves
    // it unread. This applies to all posts of such a club, not just to the one with the request.
    readNews(db, post.clubId, askedClubs.includes(plan.club) ? now - hours(6) : now);

    world.orders.push(...db.orders.all());
    world.tickets.push(...db.tickets.all());
    world.participations.push(...db.participations.all());
    world.orderNews.push(...db.orderNews.all());
  }
  return world;
}

interface Crowd {
  visitorIds: readonly string[];
  /** All other participants. Each one joins one group at most. */
  guests: string[];
  /**
   * Shared by all groups of a post, so the purchases of one group affect the draws of the next.
   */
  random: Random;
}

function sellPlaces(
  db: CampaignDb,
  campaign: Campaign,
  post: Post,
  { plan, group, crowd }: { plan: PostPlan; group: GroupPlan; crowd: Crowd },
  now: number,
): void {
  const purchases = planPurchases(db, campaign, group, crowd);
  // Nobody buys after the start, after the deadline or in the future.
  const lastMoment = Math.min(now, post.startsAt, campaign.joinDeadline);
  // Sorted, so that the orders are created in the order of their times. Visitors, who come first
  // in the list, get the earliest moments, and people on the waiting list the latest.
  const moments = purchases
    .map(() => Math.round(crowd.random.between(post.createdAt, lastMoment)))
    .sort((first, second) => first - second);
  const orders = purchases.map((purchase, index) => {
    const moment = moments[index] ?? lastMoment;
    if (plan.visitors === 'unpaid' && crowd.visitorIds.includes(purchase.buyerId)) {
      // Allow more than half an hour, so that developers can look at an unpaid order.
      return buy(db, { ...purchase, payBy: campaign.joinDeadline }, moment);
    }
    const order = buy(db, purchase, moment);
    // An order that buy returns with another status needs no payment here.
    return order.status === OrderStatus.Created ? pay(db, order.id, moment) : order;
  });

  const { taken } = findTickets(campaign, db);
  // The first reason belongs to the first order, the second to the second, so the reasons reach
  // the visitors first if the plan has them. The requests are 1, 21 and 41 hours old, and so on.
  // An order without a taken ticket stops the creation.
  for (const [index, reason] of (group.refundsAsked ?? []).entries()) {
    const ticket = taken.find(({ orderId }) => orderId === orders[index]?.id);
    if (!ticket) throw new Error(`Nobody is there to leave ${campaign.id}`);
    const request = { ticketId: ticket.id, buyerId: ticket.holderId, reason };
    requestRefund(db, request, now - hours(1 + index * 20));
  }
  if (!isOver(post, now)) return;
  // In a large group, one person doesn't come.
  const present = taken.length < 10 ? taken : taken.slice(0, -1);
  // With 10 taken tickets, 9 people check in; with 9, all of them do.
  for (const { participationId, holderId } of present) {
    checkIn(db, { participationId, personId: holderId }, post.startsAt);
  }
}

function planPurchases(
  db: CampaignDb,
  campaign: Campaign,
  { taken, waiting = 0 }: GroupPlan,
  { visitorIds, guests, random }: Crowd,
): Purchase[] {
  const { id: campaignId, places, ticketLimit } = campaign;
  const purchases: Purchase[] = visitorIds.map((buyerId) => ({ campaignId, buyerId, count: 1 }));
  // Takes the first guest who may join and removes them from the list that all groups of the post
  // share. Without the removal, the next call could return the same person, since nothing is
  // bought until the plan is complete.
  const invite = () => {
    const guest = guests.find((id) => mayJoin(campaign, id, db));
    if (!guest) throw new Error(`Too few people for ${campaignId}`);
    guests.splice(guests.indexOf(guest), 1);
    return guest;
  };
  // Visitors count towards the taken places. If 5 are to be taken and 2 visitors come, 3 are left:
  // perhaps a pair and then a single guest, as a pair needs at least 2. A result of zero or less
  // adds no guests.
  let left = (taken ?? Math.floor(places * random.between(0.2, 0.85))) - purchases.length;
  while (left > 0) {
    const isWithFriend = left > 1 && ticketLimit === 0 && random.chance(0.15);
    const count = isWithFriend ? 2 : 1;
    purchases.push({ campaignId, buyerId: invite(), count });
    left -= count;
  }
  // Must come after the other purchases, so that these people also buy last.
  for (let place = 0; place < waiting; place++) {
    purchases.push({ campaignId, buyerId: invite(), count: 1, isWaiting: true });
  }
  return purchases;
}
