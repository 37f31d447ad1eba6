import { shelvesClient } from '#/data/clients';
import { isRefusal } from '#/data/errors';
import { onceOnlyTimeoutMs } from '#/data/postRpc';
import { requestContext } from '#/data/requestContext';
import { type KeyValueBox, userKeyValueCache } from '#/data/stores/keyValueCache';
import { describeRpcError } from '#/data/viewState';
import { judgePayment, mayStillHappen, type SentPayment } from '#/payment/shared/sentPayment';
import type { ShelvesGoods } from '#/proto/gen/shelves_pb';
import { tellChange } from '#/services/changes';
import { ValueNotifier, type ValueReader } from '#/services/notifier';
import { showLoadFailure, showTextToast } from '#/widgets/toast/toasts';
import {
  awaitOtherBalance,
  loadCoinBalance,
  readCoins,
  refreshCoinBalance,
} from '../shared/coinWallet';
import { countAffordable } from './exchangeRules';

/** "open" keeps the sheet open for another try, "ended" closes it. */
export type ExchangeOutcome = 'bought' | 'tooFewCoins' | 'ended' | 'open';

interface SentExchange extends SentPayment {
  goodsName: string;
}

/** After a lost answer, the exchange may still succeed within this time. */
const lostExchangePausesMs = [1500];
const sentKey = 'sent_goods_exchange';

const lost = new ValueNotifier<SentExchange | undefined>(undefined);
let isExchanging = false;

/** The exchange without an answer. Blocks other exchanges until its result is known, also after the shop was closed. */
export const lostExchange: ValueReader<SentExchange | undefined> = lost;

/** Buys bundles of the goods, one exchange at a time, and shows the result. */
export async function exchangeGoods(goods: ShelvesGoods, count: number): Promise<ExchangeOutcome> {
  if (isExchanging) {
    showTextToast('上一笔还在处理，请稍等');
    return 'open';
  }
  isExchanging = true;
  const cache = userKeyValueCache.box;
  try {
    const unanswered = lost.getValue() ?? (await findSentExchange(cache));
    return await (unanswered
      ? settleLostExchange(unanswered, cache)
      : sendExchange(goods, count, cache));
  } finally {
    isExchanging = false;
    // Bought goods are in the backpack.
    tellChange('pet', goods.id);
  }
}

/** Finds an exchange that was sent before the app was closed. */
async function findSentExchange(cache: KeyValueBox): Promise<SentExchange | undefined> {
  const sent = (await cache.getKeyValue(sentKey)) as SentExchange | undefined;
  return sent && mayStillHappen(sent, Date.now()) ? sent : undefined;
}

async function sendExchange(
  { id, name, bundlePrice }: ShelvesGoods,
  count: number,
  cache: KeyValueBox,
): Promise<ExchangeOutcome> {
  const price = readCoins(bundlePrice);
  let balanceBefore: number;
  try {
    balanceBefore = await loadCoinBalance();
  } catch (error) {
    console.debug('no balance to spend:', error);
    showLoadFailure();
    return 'open';
  }
  const affordable = countAffordable(balanceBefore, price);
  if (affordable === 0) {
    showTextToast('余额不足');
    return 'tooFewCoins';
  }
  if (count > affordable) {
    showTextToast(`最大值为${affordable}`);
    return 'open';
  }
  const { sessionEnd } = requestContext;
  const sent = { goodsName: name, amount: price * count, balanceBefore, sentAt: Date.now() };
  await cache.putKeyValue(sentKey, sent);
  try {
    await shelvesClient().callCreateGoodsExchange(
      { shelvesGoodsId: id, count },
      { timeoutMs: onceOnlyTimeoutMs },
    );
  } catch (error) {
    console.debug('goods not exchanged:', error);
    // Another user may be logged in now: show nothing.
    if (sessionEnd.aborted) return 'ended';
    if (!isRefusal(error)) return settleLostExchange(sent, cache);
    void cache.removeKeyValue(sentKey);
    showTextToast(`购买失败：${describeRpcError(error)}`);
    void refreshCoinBalance();
    return 'ended';
  }
  void cache.removeKeyValue(sentKey);
  void refreshCoinBalance();
  showTextToast(`购买成功：${name} x${count}`);
  return 'bought';
}

/** Finds out from the balance whether the exchange has succeeded. */
async function settleLostExchange(
  sent: SentExchange,
  cache: KeyValueBox,
): Promise<ExchangeOutcome> {
  const { sessionEnd } = requestContext;
  sessionEnd.addEventListener('abort', forgetLostExchange, { once: true });
  lost.setValue(sent);
  let outcome: ReturnType<typeof judgePayment> = 'unknown';
  try {
    const balance = await awaitOtherBalance(sent.balanceBefore, lostExchangePausesMs);
    outcome = judgePayment(sent, balance, Date.now());
  } catch (error) {
    console.debug('nobody knows about the exchange:', error);
    if (sessionEnd.aborted) return 'ended';
  }
  if (outcome === 'unknown') {
    showTextToast('还不知道买到没有，请稍后核对余额');
    return 'open';
  }
  forgetLostExchange();
  void cache.removeKeyValue(sentKey);
  switch (outcome) {
    case 'paid':
      showTextToast(`“${sent.goodsName}”已经买到了`);
      return 'bought';
    case 'notPaid':
      showTextToast(`“${sent.goodsName}”没有买成，可以再试一次`);
      return 'open';
    case 'unclear':
      showTextToast('余额有变动，请先看看补给里有没有');
      return 'ended';
  }
}

function forgetLostExchange(): void {
  lost.setValue(undefined);
}
