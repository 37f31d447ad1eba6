import { shelvesClient } from '#/data/clients';
import { isRefusal } from '#/data/errors';
import { maxOnceOnlyMs } from '#/data/postRpc';
import { requestContext } from '#/data/requestContext';
import type { ShelvesGoods } from '#/proto/gen/shelves_pb';
import { ValueNotifier, type ValueReader } from '#/services/notifier';
import { showTextToast } from '#/widgets/toast/toasts';
import {
  awaitOtherBalance,
  loadCoinBalance,
  readCoins,
  refreshCoinBalance,
} from '../shared/coinWallet';
import { countAffordable, judgeLostExchange, type LostExchange } from './exchangeRules';

/** `open`: the person may go on where they are. `ended`: there is nothing more to do there. */
export type ExchangeOutcome = 'bought' | 'tooFewCoins' | 'ended' | 'open';

/** An exchange whose answer got lost on the way may still be under way itself. */
const lostExchangePausesMs = [1500];

const lost = new ValueNotifier<LostExchange | undefined>(undefined);
let isExchanging = false;

/** Nothing else is bought until it is known what has become of it, also after the shop was closed. */
export const lostExchange: ValueReader<LostExchange | undefined> = lost;

/** Spends coins on bundles of the goods, one exchange at a time, and tells the person how it went. */
export async function exchangeGoods(goods: ShelvesGoods, count: number): Promise<ExchangeOutcome> {
  if (isExchanging) {
    showTextToast('上一笔还在处理，请稍等');
    return 'open';
  }
  isExchanging = true;
  try {
    const unanswered = lost.getValue();
    return await (unanswered ? settleLostExchange(unanswered) : sendExchange(goods, count));
  } finally {
    isExchanging = false;
  }
}

async function sendExchange(
  { id, name, bundlePrice }: ShelvesGoods,
  count: number,
): Promise<ExchangeOutcome> {
  const price = readCoins(bundlePrice);
  let balanceBefore: number;
  try {
    balanceBefore = await loadCoinBalance();
  } catch (error) {
    console.debug('no balance to spend:', error);
    showTextToast('没有加载出来，请稍后重试');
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
  try {
    await shelvesClient().callCreateGoodsExchange(
      { shelvesGoodsId: id, count },
      { timeoutMs: maxOnceOnlyMs },
    );
  } catch (error) {
    console.debug('goods not exchanged:', error);
    // Whoever is logged in now has bought nothing.
    if (sessionEnd.aborted) return 'ended';
    if (isRefusal(error)) {
      showTextToast('购买失败');
      void refreshCoinBalance();
      return 'ended';
    }
    const unanswered = { goodsName: name, cost: price * count, balanceBefore };
    lost.setValue(unanswered);
    sessionEnd.addEventListener('abort', forgetLostExchange, { once: true });
    return settleLostExchange(unanswered);
  }
  void refreshCoinBalance();
  showTextToast('购买成功');
  return 'bought';
}

/** Without an answer only the wallet knows. */
async function settleLostExchange(unanswered: LostExchange): Promise<ExchangeOutcome> {
  let balance: number;
  try {
    balance = await awaitOtherBalance(unanswered.balanceBefore, lostExchangePausesMs);
  } catch (error) {
    console.debug('nobody knows about the exchange:', error);
    showTextToast('网络不太好，还不知道买到没有，请稍后核对余额');
    return 'open';
  }
  forgetLostExchange();
  switch (judgeLostExchange(unanswered, balance)) {
    case 'bought':
      showTextToast(`“${unanswered.goodsName}”已经买到了`);
      return 'bought';
    case 'notBought':
      showTextToast(`“${unanswered.goodsName}”没有买成，可以再试一次`);
      return 'open';
    case 'unclear':
      showTextToast('余额有变动，请先看看补给里有没有');
      return 'ended';
  }
}

function forgetLostExchange(): void {
  lost.setValue(undefined);
}
