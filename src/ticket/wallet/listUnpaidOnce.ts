import { Bundle_State, type TicketFeed } from '#/proto/gen/peltra/ticket_pb';

/** Keeps only the first ticket of each unpaid order, since an order is paid as a whole. */
export function listUnpaidOnce(
  feeds: readonly TicketFeed[],
  before: readonly TicketFeed[],
): TicketFeed[] {
  const all = [...before, ...feeds];
  return feeds.filter((feed) => {
    const bundle = feed.bundle?.bundle;
    if (bundle?.state !== Bundle_State.WAIT_PAY) return true;
    return all.find((other) => other.bundle?.bundle?.id === bundle.id) === feed;
  });
}
