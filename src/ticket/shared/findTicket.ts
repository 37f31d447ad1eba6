import { peltraClient } from '#/data/clients';
import type { Campaign } from '#/proto/gen/peltra/campaign_pb';
import type { TicketFeed, TicketInfo } from '#/proto/gen/peltra/ticket_pb';

const ticketsAtOnce = 20;

/** Finds the current state of a ticket. Undefined if it is no longer in the wallet. */
export async function findTicket(feedId: string): Promise<TicketInfo | undefined> {
  return (await findFeed(({ id }) => id === feedId))?.ticket;
}

/** Finds the group with the terms of the order, since the organiser may have changed them afterwards. */
export async function findBoughtGroup(orderId: string): Promise<Campaign | undefined> {
  const feed = await findFeed(({ bundle }) => bundle?.bundle?.orderId === orderId);
  return feed?.bundle?.bundle?.campaign?.campaign;
}

async function findFeed(matches: (feed: TicketFeed) => boolean): Promise<TicketFeed | undefined> {
  let cursor = '';
  do {
    const pagination = { cursor, limit: ticketsAtOnce };
    const page = await peltraClient().callListMyTicketFeed({ pagination, archived: false });
    const feed = page.feeds.find(matches);
    if (feed) return feed;
    cursor = page.nextCursor;
  } while (cursor);
  return undefined;
}
