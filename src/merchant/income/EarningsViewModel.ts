import { checkUpgradeOffer } from '#/club/shared/checkUpgradeOffer';
import { isRefusal } from '#/data/errors';
import { userKeyValueCache } from '#/data/stores/keyValueCache';
import { describeRpcError } from '#/data/viewState';
import { judgePayment, mayStillHappen, type SentPayment } from '#/payment/shared/sentPayment';
import type { GetMerchantInfoResponse } from '#/proto/gen/peltra/merchant_pb';
import { tellChange } from '#/services/changes';
import { formatPrice, formatYuan } from '#/widgets/format/price';
import { showTextToast } from '#/widgets/toast/toasts';
import { BaseViewModel } from '#/widgets/viewModel/BaseViewModel';
import { PagedListViewModel } from '#/widgets/viewModel/PagedListViewModel';
import type { MerchantRepository } from '../shared/MerchantRepository';
import { MonthStatsViewModel, TotalStatsViewModel } from '../shared/merchantModels';
import { checkWithdrawAmount, parseFen } from './withdrawAmount';

/** The income of a club and its withdrawals. */
export class EarningsViewModel extends BaseViewModel {
  readonly totals: TotalStatsViewModel;
  readonly month: MonthStatsViewModel;
  readonly account: AccountViewModel;
  isUpgradeOffered = false;
  isWithdrawing = false;
  /** A withdrawal without an answer: it may still succeed. */
  unanswered: SentPayment | undefined;
  /** The typed amount. Empty for the whole balance. */
  private chosenAmount = '';
  private readonly cache = userKeyValueCache.box;
  private readonly sentKey: string;

  constructor(private readonly merchant: MerchantRepository) {
    super();
    this.sentKey = `sent_withdrawal_of:${merchant.clubId}`;
    this.totals = this.track(new TotalStatsViewModel(merchant));
    this.month = this.track(new MonthStatsViewModel(merchant, new Date()));
    this.account = this.track(new AccountViewModel(merchant));
  }

  override onStart(): void {
    this.totals.onStart();
    this.month.onStart();
    this.account.onStart();
    void this.checkUpgrade();
    void this.restoreUnanswered();
  }

  get clubId(): string {
    return this.merchant.clubId;
  }

  /** A decimal number as text. Undefined until it is loaded. */
  get balance(): string | undefined {
    const { data } = this.totals.viewState;
    return data && formatPrice(data.settleBalance);
  }

  get amount(): string {
    return this.chosenAmount || this.balance || '';
  }

  /** Returns false, shows a toast and keeps the old amount when the new one is invalid. */
  readonly chooseAmount = (amount: string): boolean => {
    const fault = checkWithdrawAmount(amount, this.balance ?? '');
    if (fault) showTextToast(fault);
    else this.chosenAmount = amount;
    this.notify();
    return !fault;
  };

  /** A failure is ignored, since the user hasn't asked for this. */
  readonly checkUpgrade = async (): Promise<void> => {
    this.isUpgradeOffered = await checkUpgradeOffer(this.clubId).catch(() => false);
    this.notify();
  };

  readonly dismissUpgrade = (): void => {
    this.isUpgradeOffered = false;
    this.notify();
  };

  /** Reads the balance and the month together, so that the sums on the page agree. */
  readonly refreshQuietly = async (): Promise<void> => {
    // A withdrawal reads the balance when it has ended. Until then, its sheet must keep the amount.
    if (this.isWithdrawing) return;
    await Promise.all([this.totals.refreshQuietly(), this.month.refreshQuietly()]);
  };

  /** Also checks a withdrawal without an answer, and shows its result. Returns true if it was paid. */
  readonly readBalance = async (): Promise<boolean> => {
    await this.totals.reloadViewState();
    const { unanswered, balance = '' } = this;
    if (!unanswered) return false;
    const balanceNow = parseFen(balance);
    const outcome =
      balanceNow === undefined ? 'unknown' : judgePayment(unanswered, balanceNow, Date.now());
    showTextToast(outcomeTexts[outcome]);
    if (outcome === 'unknown') return false;
    this.forgetSent();
    if (outcome !== 'notPaid') this.chosenAmount = '';
    return outcome === 'paid';
  };

  /** Returns true when the money was paid. Ignores calls while one is running. */
  readonly withdraw = async (): Promise<boolean> => {
    if (this.isWithdrawing) return false;
    // Read during the tap: a newer balance may arrive at any time, and the person hasn't seen it.
    const { amount } = this;
    this.isWithdrawing = true;
    this.notify();
    try {
      await this.restoreUnanswered();
      return await (this.unanswered ? this.readBalance() : this.sendWithdrawal(amount));
    } finally {
      this.isWithdrawing = false;
      this.notify();
      tellChange('club', this.clubId);
    }
  };

  /** Restores an unanswered withdrawal after the page or the app was closed. */
  private async restoreUnanswered(): Promise<void> {
    const sent = (await this.cache.getKeyValue(this.sentKey)) as SentPayment | undefined;
    if (!sent || !mayStillHappen(sent, Date.now())) return;
    this.unanswered = sent;
    this.chosenAmount ||= formatYuan(sent.amount);
    this.notify();
  }

  private forgetSent(): void {
    this.unanswered = undefined;
    this.notify();
    void this.cache.removeKeyValue(this.sentKey);
  }

  private async sendWithdrawal(amount: string): Promise<boolean> {
    const { balance = '' } = this;
    const fault = checkWithdrawAmount(amount, balance);
    if (fault) {
      showTextToast(fault);
      return false;
    }
    const sent: SentPayment = {
      amount: parseFen(amount) ?? 0,
      balanceBefore: parseFen(balance) ?? 0,
      sentAt: Date.now(),
    };
    await this.cache.putKeyValue(this.sentKey, { ...sent });
    try {
      await this.merchant.submitApplySettle(amount);
    } catch (error) {
      if (!isRefusal(error)) {
        this.chosenAmount = amount;
        this.unanswered = sent;
        return this.readBalance();
      }
      this.forgetSent();
      showTextToast(describeRpcError(error));
      await this.totals.refresh();
      return false;
    }
    this.forgetSent();
    this.chosenAmount = '';
    showTextToast(outcomeTexts.paid);
    void this.totals.reloadViewState();
    return true;
  }
}

const outcomeTexts: Record<ReturnType<typeof judgePayment>, string> = {
  paid: '提现成功',
  notPaid: '刚才没有提现成功，可以再试一次',
  unknown: '还不知道提现是否成功，请稍后核对余额',
  unclear: '余额有变动，请先核对提现记录',
};

/** The bank account that gets the money. */
class AccountViewModel extends PagedListViewModel<GetMerchantInfoResponse> {
  constructor(private readonly merchant: MerchantRepository) {
    super();
  }

  protected load() {
    return this.merchant.loadMerchantInfo();
  }
}
