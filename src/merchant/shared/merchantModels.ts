/*
 * Connects the calls of a club's repository to the view models that the income pages show. Each
 * class supplies only the call, as `load` for a single answer or `fetchPage` for a page of a list,
 * and inherits the rest, such as `reloadViewState`. The club is fixed by the repository passed in,
 * so another club needs a new model.
 */
import type {
  OperateStatsByCampaignResponse,
  OperateStatsByMonthResponse,
  OperateStatsTotalResponse,
  QueryApplyListResponse_ApplyInfo,
} from '#/proto/gen/peltra/merchant_pb';
import { CursorPagedViewModel } from '#/widgets/viewModel/CursorPagedViewModel';
import { PagedListViewModel } from '#/widgets/viewModel/PagedListViewModel';
import type { MerchantRepository } from './MerchantRepository';

/** The total income and the balance of a club. */
export class TotalStatsViewModel extends PagedListViewModel<OperateStatsTotalResponse> {
  constructor(private readonly merchant: MerchantRepository) {
    // The repository is assigned only after this call, so the base constructor must not call
    // `load` itself.
    super();
  }

  protected load() {
    return this.merchant.loadOperateStatsTotal();
  }
}

/** The income of a club in one month. */
export class MonthStatsViewModel extends PagedListViewModel<OperateStatsByMonthResponse> {
  constructor(
    private readonly merchant: MerchantRepository,
    /** Any day of the month. */
    public month: Date,
  ) {
    super();
  }

  /**
   * An arrow function, so that callers can take it out of the model. The month is set before the
   * reload because `load` reads it; setting `month` alone loads nothing.
   */
  readonly selectMonth = (month: Date): Promise<void> => {
    this.month = month;
    return this.reloadViewState();
  };

  protected load() {
    const { month } = this;
    // `getMonth` counts from 0 and the repository from 1, so any day of January 2026 asks for 2026
    // and 1.
    return this.merchant.loadOperateStatsByMonth(month.getFullYear(), month.getMonth() + 1);
  }
}

/** The income of one campaign. */
export class CampaignStatsViewModel extends PagedListViewModel<OperateStatsByCampaignResponse> {
  constructor(
    private readonly merchant: MerchantRepository,
    private readonly campaignId: string,
  ) {
    super();
  }

  protected load() {
    return this.merchant.loadOperateStatsByCampaign(this.campaignId);
  }
}

/** The withdrawals of a club, newest first. */
export class SettleRecordsViewModel extends CursorPagedViewModel<QueryApplyListResponse_ApplyInfo> {
  constructor(private readonly merchant: MerchantRepository) {
    super();
  }

  /**
   * Hands the cursor on untouched and keeps the order of the answer: nothing is sorted here.
   */
  protected async fetchPage(cursor: string, limit: number) {
    const page = await this.merchant.loadApplyList(cursor, limit);
    return { items: page.applyList, nextCursor: page.cursor };
  }
}
