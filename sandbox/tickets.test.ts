/*
 * Checks a member's tickets through the API: what the wallet and the archive list, and how offers
 * and refunds change them. The tests share one world and run in order. Refunds move tickets from
 * the wallet to the archive, so later tests see what earlier ones left.
 */
import { expect, test } from 'vitest';
import { Bundle_State, type TicketFeed, TicketInfo_State } from '#/proto/gen/peltra/ticket_pb';
import { provideSandbox } from './testSandbox.ts';

const sandbox = provideSandbox();
/**
 * `enterAs` doesn't use `this`, so it can be taken out here. The getter `url` can't: it would read
 * the sandbox before it has started.
 */
const { enterAs } = sandbox;

type Peltra = Awaited<ReturnType<typeof enterAs>>;

/**
 * Reads all pages, three feeds at a time, so that a longer wallet also tests the paging: seven
 * feeds would take three requests. The first request has an empty cursor, and an empty
 * `nextCursor` ends the loop.
 */
async function openWallet(peltra: Peltra, archived = false): Promise<TicketFeed[]> {
  const found: TicketFeed[] = [];
  let cursor = '';
  do {
    const request = { pagination: { cursor, limit: 3 }, archived };
    const { feeds, nextCursor } = await peltra.callListMyTicketFeed(request);
    found.push(...feeds);
    cursor = nextCursor;
  } while (cursor);
  return found;
}

const findTicket = (feeds: readonly TicketFeed[], postId: string) =>
  feeds.find(({ ticket }) => ticket?.campaign?.postId === postId)?.ticket;

test('the wallet of a member holds every kind of ticket, and the archive what ended a day ago', async () => {
  const member = await enterAs('13800000002');
  const feeds = await openWallet(member);
  // No feed may appear on two pages.
  expect(new Set(feeds.map(({ id }) => id)).size).toBe(feeds.length);
  expect(feeds[0]?.ticket?.campaign?.postId).toBe('under-way');

  const bundles = feeds.map(({ bundle }) => bundle?.bundle);
  expect(bundles.some((bundle) => bundle?.isOverbook)).toBe(true);
  expect(bundles.some((bundle) => bundle?.state === Bundle_State.WAIT_PAY)).toBe(true);
  // Drops the feeds that have no ticket.
  const tickets = feeds.flatMap(({ ticket }) => ticket ?? []);
  expect(tickets.some(({ buyerId, receiverId }) => buyerId !== receiverId)).toBe(true);
  expect(tickets.some(({ state }) => state === TicketInfo_State.USED)).toBe(true);
  expect(tickets.every(({ participant }) => participant?.participantId)).toBe(true);

  // The archive must be read before the next test, whose refund adds a ticket to it.
  const archive = await openWallet(member, true);
  expect(archive.map(({ ticket }) => ticket?.campaign?.postId)).toEqual(['over']);
});

test('a ticket offered twice has one code, and only its buyer may offer or refund it', async () => {
  const [member, stranger] = [await enterAs('13800000002'), await enterAs('19900000000')];
  const ticket = findTicket(await openWallet(member), 'insurance');
  const { id: ticketId = '', bundleId = '' } = ticket ?? {};
  const offer = { ticketId };
  const { code } = await member.callTransferOutTicket(offer);
  expect(code).not.toBe('');
  // Offering again must not replace a code that may have been passed on.
  expect((await member.callTransferOutTicket(offer)).code).toBe(code);

  const refund = { bundleId, tickets: [ticketId] };
  // The stranger tries before the member's refund, while the ticket can still be offered and
  // refunded. The answer is 404, as if it didn't exist.
  await expect(stranger.callTransferOutTicket(offer)).rejects.toMatchObject({ status: 404 });
  await expect(stranger.callRefundTickets(refund)).rejects.toMatchObject({ status: 404 });
  await member.callRefundTickets(refund);
  expect(findTicket(await openWallet(member), 'insurance')).toBeUndefined();
  const archived = findTicket(await openWallet(member, true), 'insurance');
  expect(archived).toMatchObject({ id: ticketId, state: TicketInfo_State.REFUND });
});

test('a quote changes nothing, and the refund pays the quoted amount', async () => {
  const member = await enterAs('13800000002');
  const before = await openWallet(member);
  const ticketId = findTicket(before, 'tomorrow')?.id ?? '';
  // With `apply` false, the call only quotes the amount.
  const ask = (apply: boolean) => member.callPartialRefundTicket({ ticketId, apply });
  expect((await ask(false)).refundAmount?.value).toBe('69.5');
  expect(await openWallet(member)).toHaveLength(before.length);
  expect((await ask(true)).refundAmount?.value).toBe('69.5');
  expect((await openWallet(member)).map(({ id }) => id)).not.toContain(ticketId);
  // A ticket that has been refunded can't be refunded again.
  await expect(ask(true)).rejects.toMatchObject({ status: 409 });
});
