import { peltraClient } from '#/data/clients';
import type { Campaign } from '#/proto/gen/peltra/campaign_pb';
import type { TicketFeed, TicketInfo } from '#/proto/gen/peltra/ticket_pb';

const ticketsAtOnce = 20;

/** As the wallet holds it now; none when it has left it. */
export async function findTicket(feedId: string): Promise<TicketInfo | undefined> {
  return (await findFeed(({ id }) => id === feedId))?.ticket;
}

/** The group with the terms by which the order was made: the organiser may have changed them since. */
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
