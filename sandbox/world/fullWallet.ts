import type { CampaignDb } from '../rules/campaigns.ts';
import { buy, checkIn, offerTicket, pay, takeTicket } from '../rules/orders.ts';
import type { Post } from './campaigns.ts';
import type { Order } from './orders.ts';
import type { Person } from './people.ts';
import { hours } from './time.ts';

interface Story {
  /** The owner of the wallet. */
  owner: Person;
  friend: Person;
  buyAndPay(buyer: Person, group: number, count: number): Order;
  db: CampaignDb;
  /** A time soon after the post was published. */
  early: number;
  post: Post;
}

/**
 * The tickets of 林小满 by the plan of the post, in addition to the orders of all visitors. They give her wallet all
 * states of a ticket, one from a friend, and more than one page.
 */
const stories: Record<string, (story: Story) => void> = {
  'under-way': ({ owner, buyAndPay }) => {
    buyAndPay(owner, 1, 1);
  },
  /** One ticket was used, the other one wasn't. */
  'just-over': ({ owner, buyAndPay, db, post }) => {
    const { id } = buyAndPay(owner, 1, 2);
    const [used] = db.tickets.filter(({ orderId }) => orderId === id);
    if (!used) throw new Error('The order has no ticket');
    const { participationId } = used;
    checkIn(db, { participationId, personId: owner.id }, post.startsAt);
  },
  /** It begins so soon that the refund is only partial. */
  tomorrow: ({ owner, buyAndPay }) => {
    buyAndPay(owner, 1, 2);
  },
  'xianghu-ride': ({ owner, db, early, post }) => {
    const purchase = { campaignId: `${post.id}-2`, buyerId: owner.id, count: 1, isWaiting: true };
    pay(db, buy(db, purchase, early).id, early);
  },
  'tonglu-stream': ({ owner, friend, buyAndPay, db, early }) => {
    const { id } = buyAndPay(friend, 1, 2);
    const present = db.tickets.find(({ orderId }) => orderId === id);
    const code = offerTicket(db, present?.id ?? '', friend.id, early);
    takeTicket(db, code, owner.id, early);
  },
};

export function fillWallet(
  db: CampaignDb,
  { post, planId }: { post: Post; planId: string },
  people: readonly Person[],
): void {
  const find = (name: string) => {
    const person = people.find(({ nickname }) => nickname === name);
    if (!person) throw new Error(`Nobody is called ${name}`);
    return person;
  };
  const early = post.createdAt + hours(1);
  stories[planId]?.({
    owner: find('林小满'),
    friend: find('苏禾'),
    db,
    post,
    early,
    buyAndPay(buyer, group, count) {
      const purchase = { campaignId: `${post.id}-${group}`, buyerId: buyer.id, count };
      return pay(db, buy(db, purchase, early).id, early);
    },
  });
}
