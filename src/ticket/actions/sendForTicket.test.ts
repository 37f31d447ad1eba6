/*
 * Runs the same refund three times against a sandbox server and compares what changeTicket reports
 * with the toast and the tickets left in the wallet. The connection is cut before the request,
 * after it, or not at all. The runs share one server state and one feed read at the start, so
 * their order matters: the second uses up the ticket that the third tries to refund again.
 */
import { expect, it, vi } from 'vitest';
import { peltraClient } from '#/data/clients';
import { requestContext } from '#/data/requestContext';
import type { TicketFeed } from '#/proto/gen/peltra/ticket_pb';
import { getToastState } from '#/widgets/toast/toasts';
import { logIn } from '../../../sandbox/testClient';
import { provideSandbox } from '../../../sandbox/testSandbox';
import { changeTicket } from './sendForTicket';

const sandbox = provideSandbox();

async function listTickets(): Promise<TicketFeed[]> {
  const pagination = { cursor: '', limit: 50 };
  const { feeds } = await peltraClient().callListMyTicketFeed({ pagination, archived: false });
  return feeds.filter(({ ticket }) => ticket?.campaign?.title.includes('龙王山'));
}

it('reports the result of a refund, also after a lost response', async () => {
  requestContext.initRequestContext(`${sandbox.url}/api/`);
  requestContext.setApiToken((await logIn(sandbox.url, '13800000002')).sessionId);
  const [feed] = (await listTickets()) as [TicketFeed];
  // Kept before the spy replaces it, since the mock must reach the real network and would
  // otherwise call itself.
  const { fetch } = globalThis;
  const refund = async (cutOff: 'before' | 'after' | 'never') => {
    const network = vi.spyOn(globalThis, 'fetch').mockImplementation(async (...request) => {
      const isRefund = String(request[0]).endsWith('PartialRefundTicket');
      if (isRefund && cutOff === 'before') throw new TypeError('the line is cut');
      const answer = await fetch(...request);
      if (isRefund && cutOff === 'after') throw new TypeError('the line is cut');
      return answer;
    });
    const request = { ticketId: feed.ticket?.id ?? '', apply: true };
    const call = peltraClient().callPartialRefundTicket(request);
    const isDone = await changeTicket(feed, call, { success: '退款成功' });
    network.mockRestore();
    return [isDone, getToastState().toast?.text, (await listTickets()).length];
  };
  expect(await refund('before')).toEqual([false, '正在核对，请以票夹为准', 2]);
  // The server has refunded, but the answer is lost. The check finds no ticket any more, and
  // undefined differs from the old state, so this counts as a success and the list shrinks from 2
  // to 1.
  expect(await refund('after')).toEqual([true, '退款成功', 1]);
  expect(await refund('never')).toEqual([false, '这张票已经失效', 1]);
});
