/*
 * Checks that stored purchases, tickets and withdrawals read the same after the sandbox restarts
 * on the same folder. The test first writes them straight into the database, then reads them
 * through service clients before and after each restart. The date is faked, so the two restarts
 * happen 5 and 21 days after `begin` without waiting.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { toJson } from '@bufbuild/protobuf';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { MerchantService } from '#/proto/gen/peltra/merchant_pb';
import { PeltraService } from '#/proto/gen/peltra/peltra_pb';
import { TicketFeedSchema } from '#/proto/gen/peltra/ticket_pb';
import { openDatabase } from './records.ts';
import { withdraw } from './rules/merchants.ts';
import { buy, checkIn, pay } from './rules/orders.ts';
import { type Sandbox, startSandbox } from './server.ts';
import { clientOf, logIn } from './testClient.ts';
import { createWorld } from './world/index.ts';
import { chinaTime, days } from './world/time.ts';

const clubId = 'c101';
const organiser = '13800000001';
/** A Thursday. */
const begin = Date.UTC(2027, 2, 11, 2);
const saturday = chinaTime(begin, '08:30', 2);

let folder: string;
let sandbox: Sandbox;

beforeEach(() => {
  // Only `Date` is faked. Timers stay real, since the server and its clients do real network work.
  vi.useFakeTimers({ toFake: ['Date'] });
  folder = mkdtempSync(join(tmpdir(), 'peltra-restarts-'));
});
afterEach(async () => {
  await sandbox.stop();
  vi.useRealTimers();
  rmSync(folder, { recursive: true });
});

/** The history of an organiser, who also takes part in campaigns. */
async function readHistory() {
  const { sessionId } = await logIn(sandbox.url, organiser);
  const peltra = clientOf(sandbox.url, PeltraService, sessionId, clubId);
  const bank = clientOf(sandbox.url, MerchantService, sessionId, clubId);
  // `begin` is 11 March 2027, so 21 days later is 1 April: the list reaches from the December
  // before to that month.
  const months = [12, 1, 2, 3, 4].map((month) =>
    bank.callOperateStatsByMonth({ year: month === 12 ? 2026 : 2027, month }),
  );
  const pagination = { cursor: '', limit: 100 };
  // Both halves of the wallet are read, so a ticket is found whether it is archived or not.
  const wallets = [true, false].map((archived) =>
    peltra.callListMyTicketFeed({ pagination, archived }),
  );
  const feeds = (await Promise.all(wallets)).flatMap((wallet) => wallet.feeds);
  // The sandbox address is cut out of the tickets, because port 0 can give every start another
  // port.
  return {
    account: await bank.callOperateStatsTotal(),
    months: (await Promise.all(months)).map(({ items, summaryIncome }) => ({
      income: summaryIncome?.value,
      campaigns: items.map(({ campaign, participateCount }) => [campaign?.id, participateCount]),
    })),
    withdrawals: (await bank.callQueryApplyList({ pagination })).applyList,
    players: (await peltra.callGetUserStatistics({})).statInfo?.togetherPlayerCount,
    tickets: feeds.map((feed) =>
      JSON.stringify(toJson(TicketFeedSchema, feed)).replaceAll(sandbox.url, ''),
    ),
  };
}

test('a restart moves nothing that people have bought, joined or earned', async () => {
  // This writes `begin` to the journal as the first start, and later openings of the folder pass
  // it to `createWorld` first.
  const db = openDatabase(folder, createWorld, begin);
  const buyerId = db.people.find(({ cellphone }) => cellphone === organiser)?.id ?? '';
  const { id } = pay(db, buy(db, { campaignId: 'jiuxi-1-1', buyerId, count: 2 }, begin).id, begin);
  const [used] = db.tickets.filter(({ orderId }) => orderId === id);
  checkIn(db, { participationId: used?.participationId ?? '', personId: buyerId }, saturday);
  withdraw(db, { clubId, actorId: buyerId }, '100', saturday);

  vi.setSystemTime(begin + 1000);
  sandbox = await startSandbox({ port: 0, folder });
  for (const later of [5, 21]) {
    // The faked clock stands still between the two readings, so a difference can only come from
    // the restart.
    vi.setSystemTime(begin + days(later));
    const { tickets, ...before } = await readHistory();
    await sandbox.stop();
    sandbox = await startSandbox({ port: 0, folder });
    const after = await readHistory();
    expect(after).toMatchObject(before);
    // Tickets may gain new entries or change order, but none may vanish or change.
    expect(after.tickets).toEqual(expect.arrayContaining(tickets));
  }
});
