import { Bundle_State, type TicketFeed } from '#/proto/gen/peltra/ticket_pb';

/** An order is paid as a whole: until then one of its tickets stands for all. */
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
