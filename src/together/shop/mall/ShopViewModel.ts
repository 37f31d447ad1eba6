import { shelvesClient } from '#/data/clients';
import { isRefusal } from '#/data/errors';
import { type ShelvesGoods, Status } from '#/proto/gen/shelves_pb';
import { showTextToast } from '#/widgets/toast/toasts';
import { PagedListViewModel } from '#/widgets/viewModel/PagedListViewModel';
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

export class ShopViewModel extends PagedListViewModel<ShelvesGoods[]> {
  hasBought = false;
  isExchanging = false;
  lost: LostExchange | undefined;

  protected async load(): Promise<ShelvesGoods[]> {
    const { shelvesGoods } = await shelvesClient().callListShelvesGoods();
    return shelvesGoods.filter(isForSale);
  }

  /** Spends coins, one exchange at a time, however many sheets ask for it. */
  readonly exchange = async (goods: ShelvesGoods, count: number): Promise<ExchangeOutcome> => {
    if (this.isExchanging) return 'open';
    this.isExchanging = true;
    this.notify();
    try {
      return await (this.lost ? this.settleLost(this.lost) : this.sendExchange(goods, count));
    } finally {
      this.isExchanging = false;
      this.notify();
    }
  };

  private async sendExchange(goods: ShelvesGoods, count: number): Promise<ExchangeOutcome> {
    const price = readCoins(goods.bundlePrice);
    let balanceBefore: number;
    try {
      balanceBefore = await loadCoinBalance();
    } catch (error) {
      console.debug('no balance to spend:', error);
      showTextToast('接口异常');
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
    try {
      await shelvesClient().callCreateGoodsExchange({ shelvesGoodsId: goods.id, count });
    } catch (error) {
      console.debug('goods not exchanged:', error);
      if (isRefusal(error)) {
        showTextToast('购买失败');
        void refreshCoinBalance();
        return 'ended';
      }
      this.lost = { cost: price * count, balanceBefore };
      return this.settleLost(this.lost);
    }
    void refreshCoinBalance();
    return this.confirmExchange();
  }

  /** Without an answer only the wallet knows: it is read before anything else is bought. */
  private async settleLost(lost: LostExchange): Promise<ExchangeOutcome> {
    let balance: number;
    try {
      balance = await awaitOtherBalance(lost.balanceBefore, lostExchangePausesMs);
    } catch (error) {
      console.debug('nobody knows about the exchange:', error);
      showTextToast('网络不太好，还不知道买到没有，请稍后核对余额');
      return 'open';
    }
    this.lost = undefined;
    const outcome = judgeLostExchange(lost, balance);
    if (outcome === 'bought') return this.confirmExchange();
    if (outcome === 'notBought') {
      showTextToast('刚才没有买成，可以再试一次');
      return 'open';
    }
    showTextToast('余额有变动，请先看看补给里有没有');
    return 'ended';
  }

  private confirmExchange(): 'bought' {
    this.hasBought = true;
    showTextToast('购买成功');
    return 'bought';
  }
}

/** What has no price can't be paid for. */
const isForSale = ({ status, bundlePrice }: ShelvesGoods): boolean =>
  status === Status.RELEASED && readCoins(bundlePrice) > 0;
