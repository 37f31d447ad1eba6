import { merchantClient } from '#/data/clients';
import { onceOnlyTimeoutMs, type RpcCallOptions } from '#/data/postRpc';

/** Calls about the income and the withdrawals of one club. Rejects when a call fails. */
export class MerchantRepository {
  private readonly forClub: RpcCallOptions;

  constructor(
    readonly clubId: string,
    options?: RpcCallOptions,
  ) {
    this.forClub = { ...options, clubId };
  }

  loadOperateStatsTotal() {
    return merchantClient().callOperateStatsTotal({}, this.forClub);
  }

  /** `month` counts from 1. */
  loadOperateStatsByMonth(year: number, month: number) {
    return merchantClient().callOperateStatsByMonth({ year, month }, this.forClub);
  }

  loadOperateStatsByCampaign(campaignId: string) {
    return merchantClient().callOperateStatsByCampaign({ campaignId }, this.forClub);
  }

  loadMerchantInfo() {
    return merchantClient().callGetMerchantInfo({}, this.forClub);
  }

  /** The total income and the balance, as decimal texts. */
  loadAccount() {
    return merchantClient().callQueryMerchantAccount({}, this.forClub);
  }

  loadApplyList(cursor: string, limit: number) {
    return merchantClient().callQueryApplyList({ pagination: { cursor, limit } }, this.forClub);
  }

  /** `amount` is a decimal text. After a failure the money may still be paid: read the balance before a retry. */
  async submitApplySettle(amount: string): Promise<void> {
    const options = { ...this.forClub, timeoutMs: onceOnlyTimeoutMs };
    await merchantClient().callApplySettle({ amt: { value: amount } }, options);
  }
}
