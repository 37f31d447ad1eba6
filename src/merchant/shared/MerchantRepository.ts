import { merchantClient } from '#/data/clients';
import { maxOnceOnlyMs, type RpcCallOptions } from '#/data/postRpc';

/** What one club earns, and the way of its money to the bank. Failures reach the caller. */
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

  /** What the club has ever earned and what of it is left, as decimal texts. */
  loadAccount() {
    return merchantClient().callQueryMerchantAccount({}, this.forClub);
  }

  loadApplyList(cursor: string, limit: number) {
    return merchantClient().callQueryApplyList({ pagination: { cursor, limit } }, this.forClub);
  }

  /**
   * Takes the amount as decimal text, as it was typed. After a failure the money may be on its way all
   * the same: read the balance before another try.
   */
  async submitApplySettle(amount: string): Promise<void> {
    const options = { ...this.forClub, timeoutMs: maxOnceOnlyMs };
    await merchantClient().callApplySettle({ amt: { value: amount } }, options);
  }
}
