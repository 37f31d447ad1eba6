import { shelvesClient } from '#/data/clients';
import { onceOnlyTimeoutMs } from '#/data/postRpc';
import {
  type DuePayment,
  explainPaymentFailure,
  type PayMethod,
  paymentQuestion,
  payOrder,
} from '#/payment/shared/payOrder';
import type { ListPeltraCoinExchangePlansResponse_Plan as Plan } from '#/proto/gen/shelves_pb';
import { readFen } from '#/widgets/format/price';
import { showTextToast } from '#/widgets/toast/toasts';
import { PagedListViewModel } from '#/widgets/viewModel/PagedListViewModel';
import { awaitOtherBalance, coinBalance, loadCoinBalance } from '../shared/coinWallet';

/** Retries until the coins arrive: a payment passes through several companies. */
const latePaymentPausesMs = [1000, 2000, 4000];

export class CoinRechargeViewModel extends PagedListViewModel<Plan[]> {
  payMethod: PayMethod = 'alipay';
  private chosenPlanId = '';

  /** The first plan until the user selects one. */
  get selectedPlan(): Plan | undefined {
    const plans = this.viewState.data ?? [];
    return plans.find(({ id }) => id === this.chosenPlanId) ?? plans[0];
  }

  protected async load(): Promise<Plan[]> {
    return (await shelvesClient().callListPeltraCoinExchangePlans()).plans;
  }

  readonly selectPlan = ({ id }: Plan): void => {
    this.chosenPlanId = id;
    this.notify();
  };

  readonly selectPayMethod = (method: PayMethod): void => {
    this.payMethod = method;
    this.notify();
  };

  /** Call it during a tap. Payment pages don't report the result, so the balance is compared. */
  readonly pay = async (): Promise<void> => {
    const plan = this.selectedPlan;
    if (!plan) return;
    let balanceBefore = 0;
    const prepare = async () => {
      const shownBalance = coinBalance.getValue() ?? Infinity;
      const payment = await orderCoins(plan);
      balanceBefore = await loadCoinBalance();
      // The user may have closed the page meanwhile.
      if (this.isDisposed) return undefined;
      if (balanceBefore <= shownBalance) return payment;
      // An earlier payment has arrived late: the user may be about to repeat it.
      showTextToast('之前的充值已经到账');
      return undefined;
    };
    try {
      const hasPaid = await payOrder(this.payMethod, prepare, paymentQuestion);
      if (hasPaid !== undefined) await tellPaymentResult(hasPaid, balanceBefore);
    } catch (error) {
      explainPaymentFailure(error);
      // After a refusal, the offer may have ended or have another price.
      void this.refreshQuietly();
    }
  };
}

async function orderCoins({ id, salesPrice }: Plan): Promise<DuePayment> {
  const { orderId } = await shelvesClient().callCreatePeltraCoinPurchaseOrder(
    { planId: id },
    { timeoutMs: onceOnlyTimeoutMs },
  );
  return { orderId, amount: readFen(salesPrice), recipientName: 'Peltra' };
}

/** The user's answer may be wrong, or earlier than the coins. The balance decides. */
async function tellPaymentResult(hasPaid: boolean, balanceBefore: number): Promise<void> {
  try {
    const balance = await awaitOtherBalance(balanceBefore, hasPaid ? latePaymentPausesMs : []);
    if (balance > balanceBefore) showTextToast('充值成功');
    else if (hasPaid) showTextToast('还没有收到付款，请稍后再看');
  } catch (error) {
    console.debug('no balance after a payment:', error);
    // The page may have loaded the new balance when the user returned to it.
    const hasArrived = (coinBalance.getValue() ?? 0) > balanceBefore;
    showTextToast(hasArrived ? '充值成功' : '余额还没有更新，请稍后再看');
  }
}
