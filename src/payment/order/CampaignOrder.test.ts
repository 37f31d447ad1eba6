/*
 * Runs `CampaignOrder` against a sandbox backend, to check that one purchase makes one order when
 * answers get lost or another tab orders too. Before each test, `fetch` is replaced by a stub that
 * counts the `JoinCampaign` requests and passes them to `meddle`, which a test can set to lose,
 * delay or change an answer. A further `CampaignOrder` for the same campaign plays another tab or
 * a reloaded page.
 */
import { fromBinary, toBinary } from '@bufbuild/protobuf';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { requestContext } from '#/data/requestContext';
import { JoinCampaignResponseSchema } from '#/proto/gen/peltra/order_pb';
import { logIn } from '../../../sandbox/testClient';
import { provideSandbox } from '../../../sandbox/testSandbox';
import { OrderStatus } from '../shared/orderStatus';
import { loadOrder } from '../shared/placedOrder';
import { CampaignOrder } from './CampaignOrder';
import { listOwnStatuses } from './placeOrderData';

const sandbox = provideSandbox(beforeEach, afterEach);
const free = 'imperial-street-1';
/** The person has a ticket already, and may buy more. */
const boughtBefore = 'insurance-1';
/** The person has a ticket from a friend. */
const friendly = 'tonglu-stream-1';

type Send = () => Promise<Response>;
/** What happens to a request for an order. */
let meddle: (send: Send) => Promise<Response>;
let isOnline: boolean;
let requestCount: number;

beforeEach(async () => {
  requestContext.initRequestContext(`${sandbox.url}/api/`);
  requestContext.setApiToken((await logIn(sandbox.url, '13800000002')).sessionId);
  meddle = (send) => send();
  isOnline = true;
  requestCount = 0;
  // Taken before the stub is set, as the stub would otherwise call itself. `afterEach` restores
  // it, so the stubs don't pile up.
  const { fetch } = globalThis;
  vi.stubGlobal('fetch', async (url: string, init: RequestInit) => {
    if (!isOnline) return fail();
    if (!url.endsWith('/JoinCampaign')) return fetch(url, init);
    requestCount++;
    return meddle(() => fetch(url, init));
  });
});

afterEach(() => vi.unstubAllGlobals());

const fail = () => Promise.reject(new TypeError('Failed to fetch'));
/**
 * The backend has handled the request before its answer is dropped, so there is an order although
 * the caller sees a network error.
 */
const loseAnswer = (send: Send) => send().then(fail);
/**
 * Going offline also makes the search after the failed request fail, so `place` rejects and only
 * the next page can find the order.
 */
const loseConnection = (send: Send) => loseAnswer(send).finally(() => (isOnline = false));

const listOrderIds = async (campaignId: string) =>
  (await listOwnStatuses(campaignId)).map(({ orderId }) => orderId);
const buyOne = (knownOrderIds: readonly string[]) => ({
  ticketCount: 1,
  isWaiting: false,
  knownOrderIds,
});

// `requests` counts what is sent to `JoinCampaign`, `pages` the attempts. After a lost answer,
// `place` finds the order itself: 1 and 1. Without a connection, the second page finds it and
// sends nothing: 1 and 2. A lost request has made no order, so the second page must send another:
// 2 and 2.
it.each([
  ['the answer gets lost', boughtBefore, loseAnswer, { requests: 1, pages: 1 }],
  [
    'the page is reloaded before the answer',
    boughtBefore,
    loseConnection,
    { requests: 1, pages: 2 },
  ],
  [
    'the page is reloaded before a free ticket is there',
    free,
    loseConnection,
    { requests: 1, pages: 2 },
  ],
  ['the request gets lost', boughtBefore, fail, { requests: 2, pages: 2 }],
])('is placed once if %s', async (_, campaignId, accident, expected) => {
  const before = await listOrderIds(campaignId);
  let pages = 0;
  let olderIds: readonly string[] | undefined;
  const orderOnNewPage = async () => {
    pages++;
    // Called before the request is sent, when `olderIds` is already set, so the list outlives the
    // failed page.
    const order = new CampaignOrder(campaignId, () => {
      olderIds = order.olderIds;
    });
    order.olderIds = olderIds;
    // On the second page, this fresh list may already hold the new order. Only the restored
    // `olderIds` still show that it is new.
    const placed = await order.place(buyOne(await listOrderIds(campaignId)));
    expect(order.isPlaced).toBe(true);
    return placed;
  };
  meddle = accident;
  const { order, isFromElsewhere } = await orderOnNewPage().catch(() => {
    isOnline = true;
    meddle = (send) => send();
    return orderOnNewPage();
  });
  expect(isFromElsewhere).toBe(false);
  expect(await listOrderIds(campaignId)).toEqual([...before, order.id]);
  expect({ requests: requestCount, pages }).toEqual(expected);
});

const newOrder = (campaignId: string) => new CampaignOrder(campaignId, () => {});

it('is the order of another tab if that was faster', async () => {
  const { order } = await newOrder(free).place(buyOne([]));
  // The empty list plays a tab that was loaded before the first order was made.
  expect(await newOrder(free).place(buyOne([]))).toEqual({ order, isFromElsewhere: true });
  expect(requestCount).toBe(1);
});

it('is the order of another tab that was faster by a moment', async () => {
  const other = newOrder(free);
  // Holds back the first request until the other tab has ordered. `meddle` is replaced first, or
  // the other tab's request would start this all over again.
  meddle = async (send) => {
    meddle = (sendOther) => sendOther();
    await other.place(buyOne([]));
    return send();
  };
  const { order, isFromElsewhere } = await newOrder(free).place(buyOne([]));
  // `true` needs a refusal by the backend: after a successful request or a lost answer, `place`
  // would call the order its own.
  expect([order.id, isFromElsewhere]).toEqual([other.id, true]);
});

it('is the order of another tab, also after a refusal here', async () => {
  const order = newOrder(free);
  // A refusal proves that no order was made, so `place` forgets `olderIds`, and an order that
  // turns up later counts as another tab's.
  meddle = async () => Response.json({ code: 'FULL', msg: '剩余名额不足' }, { status: 400 });
  await expect(order.place(buyOne([]))).rejects.toThrow('名额');
  meddle = (send) => send();
  const other = newOrder(free);
  await other.place(buyOne([]));
  const placed = await order.place(buyOne([]));
  expect([placed.order.id, placed.isFromElsewhere]).toEqual([other.id, true]);
});

it('is never the order of a friend who has just given a ticket, and is found beside it', async () => {
  const [friends] = await listOrderIds(friendly);
  // With no known orders, the friend's counts as newer, but it can't be read. The search skips it,
  // and a request is sent.
  const { order } = await newOrder(friendly).place(buyOne([]));
  expect(await listOrderIds(friendly)).toEqual([friends, order.id]);
  const body = JSON.stringify({ orderId: order.id });
  // Pays the order. The search would take an unpaid one at once, without passing the friend's.
  await fetch(`${sandbox.url}/pages/payment`, { method: 'POST', body });
  const found = await newOrder(friendly).place(buyOne([]));
  expect([found.order.id, found.isFromElsewhere]).toEqual([order.id, true]);
});

it('needs no payment if the answer says so, although the backend calls it unpaid', async () => {
  meddle = async (send) => {
    const answer = fromBinary(JoinCampaignResponseSchema, await (await send()).bytes());
    // Only the answer is changed: the sandbox still stores the order as unpaid, which the two
    // checks below tell apart.
    answer.skipPay = true;
    return new Response(toBinary(JoinCampaignResponseSchema, answer) as Uint8Array<ArrayBuffer>);
  };
  const campaignOrder = newOrder('free-places-1');
  const { order } = await campaignOrder.place(buyOne([]));
  expect((await loadOrder(order.id)).status).toBe(OrderStatus.create);
  expect((await campaignOrder.read()).status).toBe(OrderStatus.pay);
});

it('says why the backend refuses it', async () => {
  const order = newOrder('sold-out-1');
  await expect(order.place(buyOne([]))).rejects.toThrow('名额');
  expect(order.isPlaced).toBe(false);
});
