/*
 * Checks which tickets survive the filter for unpaid orders, within a page and across two.
 */
import { create } from '@bufbuild/protobuf';
import { expect, it } from 'vitest';
import { Bundle_State, TicketFeedSchema } from '#/proto/gen/peltra/ticket_pb';
import { listUnpaidOnce } from './listUnpaidOnce';

const feedOf = (id: string, orderId: string, state: Bundle_State) =>
  create(TicketFeedSchema, { id, bundle: { bundle: { id: orderId, state } } });

it('lists an unpaid order once, also across pages, and every paid ticket', () => {
  const { WAIT_PAY, PAY_SUCCESS } = Bundle_State;
  const first = [
    feedOf('1', 'a', WAIT_PAY),
    feedOf('2', 'a', WAIT_PAY),
    feedOf('3', 'b', WAIT_PAY),
  ];
  const next = [
    feedOf('4', 'b', WAIT_PAY),
    feedOf('5', 'c', PAY_SUCCESS),
    feedOf('6', 'c', PAY_SUCCESS),
  ];
  const idsOf = (feeds: typeof first) => feeds.map(({ id }) => id);
  // Ticket 2 goes because ticket 1 already stands for order a.
  expect(idsOf(listUnpaidOnce(first, []))).toEqual(['1', '3']);
  // Ticket 4 goes because order b is on the first page. Tickets 5 and 6 share order c but are
  // paid, so both stay.
  expect(idsOf(listUnpaidOnce(next, listUnpaidOnce(first, [])))).toEqual(['5', '6']);
});
