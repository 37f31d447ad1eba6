import { checkUpgradeOffer } from '#/club/shared/checkUpgradeOffer';
import { isRefusal } from '#/data/errors';
import { describeRpcError } from '#/data/viewState';
import type { GetMerchantInfoResponse } from '#/proto/gen/peltra/merchant_pb';
import { tellChange } from '#/services/changes';
import { showTextToast } from '#/widgets/toast/toasts';
import { BaseViewModel } from '#/widgets/viewModel/BaseViewModel';
import { PagedListViewModel } from '#/widgets/viewModel/PagedListViewModel';
import type { MerchantRepository } from '../shared/MerchantRepository';
import { MonthStatsViewModel, TotalStatsViewModel } from '../shared/merchantModels';
import { checkWithdrawAmount, parseFen } from './withdrawAmount';

/** A withdrawal of which nobody knows yet whether the bank has it. In fen. */
interface UnansweredWithdrawal {
  amount: number;
  balanceBefore: number;
}

/** What a club has earned, and its way to the bank. */
export class EarningsViewModel extends BaseViewModel {
  readonly totals: TotalStatsViewModel;
  readonly month: MonthStatsViewModel;
  readonly account: AccountViewModel;
  isUpgradeOffered = false;
  isWithdrawing = false;
  unanswered: UnansweredWithdrawal | undefined;
  /** As typed; empty as long as everything is to be paid out. */
  private chosenAmount = '';

  constructor(private readonly merchant: MerchantRepository) {
    super();
    this.totals = this.track(new TotalStatsViewModel(merchant));
    this.month = this.track(new MonthStatsViewModel(merchant, new Date()));
    this.account = this.track(new AccountViewModel(merchant));
  }

  override onStart(): void {
    this.totals.onStart();
    this.month.onStart();
    this.account.onStart();
    void this.checkUpgrade();
  }

  get clubId(): string {
    return this.merchant.clubId;
  }

  /** A decimal text; `undefined` as long as it isn't known. */
  get balance(): string | undefined {
    const { data } = this.totals.viewState;
    return data && (data.settleBalance?.value || '0.00');
  }

  get amount(): string {
    return this.chosenAmount || this.balance || '';
  }

  /** Tells what is wrong with an amount, and then keeps the one before. */
  readonly chooseAmount = (amount: string): boolean => {
    const fault = checkWithdrawAmount(amount, this.balance ?? '');
    if (fault) showTextToast(fault);
    else this.chosenAmount = amount;
    this.notify();
    return !fault;
  };

  /** Nobody has asked for it: what fails comes another time. */
  readonly checkUpgrade = async (): Promise<void> => {
    this.isUpgradeOffered = await checkUpgradeOffer(this.clubId).catch(() => false);
    this.notify();
  };

  readonly dismissUpgrade = (): void => {
    this.isUpgradeOffered = false;
    this.notify();
  };

  /** Also tells what has become of a withdrawal that was never answered: true if it has gone out. */
  readonly readBalance = async (): Promise<boolean> => {
    await this.totals.reloadViewState();
    const { unanswered, balance } = this;
    if (!unanswered || balance === undefined) return false;
    this.unanswered = undefined;
    this.notify();
    const missing = unanswered.balanceBefore - (parseFen(balance) ?? 0);
    if (missing === 0) {
      showTextToast('刚才没有提现成功，可以再试一次');
      return false;
    }
    this.chosenAmount = '';
    if (missing === unanswered.amount) return this.confirmWithdrawal();
    showTextToast('余额有变动，请先核对提现记录');
    return false;
  };

  /** True once the money has gone out. Runs once at a time, however often the sheet is opened. */
  readonly withdraw = async (): Promise<boolean> => {
    if (this.isWithdrawing) return false;
    this.isWithdrawing = true;
    this.notify();
    try {
      return await (this.unanswered ? this.readBalance() : this.sendWithdrawal());
    } finally {
      this.isWithdrawing = false;
      this.notify();
    }
  };

  private async sendWithdrawal(): Promise<boolean> {
    const { amount, balance = '' } = this;
    const fault = checkWithdrawAmount(amount, balance);
    if (fault) {
      showTextToast(fault);
      return false;
    }
    try {
      await this.merchant.submitApplySettle(amount);
    } catch (error) {
      showTextToast(describeRpcError(error));
      if (isRefusal(error)) {
        await this.totals.refresh();
        return false;
      }
      this.chosenAmount = amount;
      this.unanswered = { amount: parseFen(amount) ?? 0, balanceBefore: parseFen(balance) ?? 0 };
      return this.readBalance();
    }
    this.chosenAmount = '';
    void this.totals.reloadViewState();
    return this.confirmWithdrawal();
  }

  private confirmWithdrawal(): true {
    showTextToast('提现成功');
    tellChange('club', this.clubId);
    return true;
  }
}

/** To whose card the money goes. */
class AccountViewModel extends PagedListViewModel<GetMerchantInfoResponse> {
  constructor(private readonly merchant: MerchantRepository) {
    super();
  }

  protected load() {
    return this.merchant.loadMerchantInfo();
  }
}
