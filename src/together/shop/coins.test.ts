/*
 * Runs the recharge and the exchange of goods against a sandbox server, with IndexedDB replaced by
 * an implementation in memory. Each test starts with a logged-in user and an open key-value box,
 * because exchangeGoods stores a sent exchange there. Lost answers are simulated by replacing
 * fetch, and late payments by posting to the sandbox's payment page.
 */
import 'fake-indexeddb/auto';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { shelvesClient } from '#/data/clients';
import { requestContext } from '#/data/requestContext';
import { userKeyValueCache } from '#/data/stores/keyValueCache';
import type { ShelvesGoods } from '#/proto/gen/shelves_pb';
import { getToastState } from '#/widgets/toast/toasts';
import { logIn } from '../../../sandbox/testClient';
import { provideSandbox } from '../../../sandbox/testSandbox';
import { exchangeGoods, lostExchange } from './mall/exchangeGoods';
import { CoinRechargeViewModel } from './recharge/CoinRechargeViewModel';
import { awaitOtherBalance, coinBalance, loadCoinBalance } from './shared/coinWallet';

/**
 * vi.mock is moved above the imports, so its factory could not use an ordinary constant.
 * vi.hoisted moves this mock up as well.
 */
const openWeChat = vi.hoisted(() => vi.fn(async (_path: string) => false));
vi.mock('#/widgets/wechat/weChat', () => ({ openWeChatMiniProgram: openWeChat }));

const sandbox = provideSandbox();

/** In hundredths of a coin. */
const basketPrice = 1000;

beforeEach(async () => {
  // The address must be set before the log-in token and before any client call of the tests.
  requestContext.initRequestContext(`${sandbox.url}/api/`);
  // A new user with twenty coins.
  requestContext.setApiToken((await logIn(sandbox.url, '13911112222')).sessionId);
  await userKeyValueCache.openKeyValueBox('somebody');
});

// Puts the real fetch back, which two of the tests replace.
afterEach(() => vi.restoreAllMocks());

async function findApples(): Promise<ShelvesGoods> {
  const { shelvesGoods } = await shelvesClient().callListShelvesGoods();
  return shelvesGoods.find(({ id }) => id === 'apples') as ShelvesGoods;
}

it('waits for a payment that arrives late, and forgets the coins at the log-out', async () => {
  const before = await loadCoinBalance();
  // Starts to wait before the order even exists. The 5000 short pauses leave time for the order
  // and its payment.
  const arrival = awaitOtherBalance(before, Array(5000).fill(1));
  const planId = 'coins-60';
  const { orderId } = await shelvesClient().callCreatePeltraCoinPurchaseOrder({ planId });
  const body = JSON.stringify({ orderId });
  await fetch(`${sandbox.url}/pages/payment`, { method: 'POST', body });
  // The plan adds 60 coins, which are 6000 hundredths.
  expect(await arrival).toBe(before + 6000);
  expect(coinBalance.getValue()).toBe(before + 6000);

  requestContext.setApiToken('');
  expect(coinBalance.getValue()).toBeUndefined();
});

it('opens no other payment page when the first payment has arrived unseen', async () => {
  const before = await loadCoinBalance();
  const model = new CoinRechargeViewModel();
  await model.reloadViewState();
  model.selectPayMethod('wechat');
  await model.pay();
  // The order id appears only in the path that was passed to the mocked mini program, so it is
  // read from there.
  const [, orderId] = /orderId=(\d+)/.exec(String(openWeChat.mock.lastCall)) ?? [];
  const body = JSON.stringify({ orderId });
  await fetch(`${sandbox.url}/pages/payment`, { method: 'POST', body });

  // The balance loaded during this call is higher than the shown one, so the payment stops before
  // a page is opened. By the third call, the shown balance has caught up and paying works again.
  await model.pay();
  expect(openWeChat).toHaveBeenCalledOnce();
  expect(getToastState().toast?.text).toBe('之前的充值已经到账');
  expect(coinBalance.getValue()).toBeGreaterThan(before);
  await model.pay();
  expect(openWeChat).toHaveBeenCalledTimes(2);
});

it('spends coins once for two taps, and never more than the balance', async () => {
  const before = await loadCoinBalance();
  const apples = await findApples();
  // The second call starts before the first has finished. The first has already set its flag
  // synchronously, so the second returns "open" without sending anything.
  const taps = [exchangeGoods(apples, 1), exchangeGoods(apples, 1)];
  expect(await Promise.all(taps)).toEqual(['bought', 'open']);
  expect(await loadCoinBalance()).toBe(before - basketPrice);

  // A count above the affordable one is rejected before a request. The unknown id below is refused
  // by the server, which ends the exchange. Neither changes the balance.
  expect(await exchangeGoods(apples, 9999)).toBe('open');
  expect(await exchangeGoods({ ...apples, id: 'sold out' }, 1)).toBe('ended');
  expect(getToastState().toast?.text).toBe('购买失败：这件商品现在买不到');
  expect(await loadCoinBalance()).toBe(before - basketPrice);
});

it('sends no other exchange while a lost one may still succeed', async () => {
  const before = await loadCoinBalance();
  const apples = await findApples();
  // Keeps the real fetch, since a call through globalThis inside the mock would end in the mock
  // again.
  const { fetch } = globalThis;
  const late: (() => Promise<unknown>)[] = [];
  vi.spyOn(globalThis, 'fetch').mockImplementation(async (url, request) => {
    if (!String(url).endsWith('CreateGoodsExchange')) return fetch(url, request);
    // Stores the request for later delivery. It drops the signal, because a timeout or abort of
    // the first attempt must not stop the late one.
    late.push(() => fetch(url, { ...request, signal: null }));
    throw new TypeError('the line is cut');
  });
  // The balance is still unchanged and the exchange is recent, so its result stays unknown and the
  // sheet stays open.
  expect(await exchangeGoods(apples, 1)).toBe('open');
  expect(lostExchange.getValue()?.goodsName).toBe(apples.name);

  // After a restart, only the stored data is left.
  requestContext.sessionEnd.dispatchEvent(new Event('abort'));
  // The end of the session clears the value in memory, but not the stored record.
  expect(lostExchange.getValue()).toBeUndefined();
  for (const arrive of late) await arrive();
  // This call finds the stored record and sees the reduced balance. It reports the earlier
  // purchase instead of sending a second one, so only one request was captured.
  expect(await exchangeGoods(apples, 1)).toBe('bought');
  expect(late).toHaveLength(1);
  expect(await loadCoinBalance()).toBe(before - basketPrice);
});

it('shows the next user nothing of an unanswered exchange', async () => {
  const apples = await findApples();
  const { fetch } = globalThis;
  vi.spyOn(globalThis, 'fetch').mockImplementation(async (...request) => {
    if (!String(request[0]).endsWith('CreateGoodsExchange')) return fetch(...request);
    // The session ends while the request is under way. exchangeGoods has kept the old session's
    // signal, finds it aborted and returns before it publishes a lost exchange.
    requestContext.setApiToken('');
    throw new TypeError('the line is cut');
  });
  expect(await exchangeGoods(apples, 1)).toBe('ended');
  expect(lostExchange.getValue()).toBeUndefined();
});
