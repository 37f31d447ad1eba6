import type {
  OperateStatsByCampaignResponse,
  OperateStatsByMonthResponse,
  OperateStatsTotalResponse,
  QueryApplyListResponse_ApplyInfo,
} from '#/proto/gen/peltra/merchant_pb';
import { CursorPagedViewModel } from '#/widgets/viewModel/CursorPagedViewModel';
import { PagedListViewModel } from '#/widgets/viewModel/PagedListViewModel';
import type { MerchantRepository } from './MerchantRepository';

/** What a club has earned altogether, and what of it can go to the bank. */
export class TotalStatsViewModel extends PagedListViewModel<OperateStatsTotalResponse> {
  constructor(private readonly merchant: MerchantRepository) {
    super();
  }

  protected load() {
    return this.merchant.loadOperateStatsTotal();
  }
}

/** What a club has earned in one month. */
export class MonthStatsViewModel extends PagedListViewModel<OperateStatsByMonthResponse> {
  constructor(
    private readonly merchant: MerchantRepository,
    /** Any day of it. */
    public month: Date,
  ) {
    super();
  }

  readonly selectMonth = (month: Date): Promise<void> => {
    this.month = month;
    return this.reloadViewState();
  };

  protected load() {
    const { month } = this;
    return this.merchant.loadOperateStatsByMonth(month.getFullYear(), month.getMonth() + 1);
  }
}

/** What one campaign has earned. */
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

/** The withdrawals of a club, the latest first. */
export class SettleRecordsViewModel extends CursorPagedViewModel<QueryApplyListResponse_ApplyInfo> {
  constructor(private readonly merchant: MerchantRepository) {
    super();
  }

  protected async fetchPage(cursor: string, limit: number) {
    const page = await this.merchant.loadApplyList(cursor, limit);
    return { items: page.applyList, nextCursor: page.cursor };
  }
}
