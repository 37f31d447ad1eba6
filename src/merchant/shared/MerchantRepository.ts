import { merchantClient } from '#/data/clients';
import type { RpcCallOptions } from '#/data/postRpc';
import { ClubStuffRole } from '#/proto/gen/club_stuff_role_pb';
import { FeatureControlService } from '#/services/featureControl';
import { getService } from '#/services/locator';
import { UserStateService } from '#/services/userState';

/** What one club earns, and the way of its money to the bank. Failures reach the caller. */
export class MerchantRepository {
  private readonly forClub: RpcCallOptions;

  constructor(readonly clubId: string) {
    this.forClub = { clubId };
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

  /** Everything that the club has ever earned, as a decimal text. */
  async loadSummaryIncome(): Promise<string> {
    const { summaryIncome } = await merchantClient().callQueryMerchantAccount({}, this.forClub);
    return summaryIncome || '0.00';
  }

  loadApplyList(cursor: string, limit: number) {
    return merchantClient().callQueryApplyList({ pagination: { cursor, limit } }, this.forClub);
  }

  /**
   * Takes the amount as decimal text, as it was typed. After a failure the money may be on its way all
   * the same: read the balance before another try.
   */
  async submitApplySettle(amount: string): Promise<void> {
    await merchantClient().callApplySettle({ amt: { value: amount } }, this.forClub);
  }

  /** Only who owns the club and has no professional edition is invited to it. */
  async shouldShowUpgradeBanner(): Promise<boolean> {
    const userState = getService(UserStateService);
    const { data: clubs = [] } = await userState.refreshStaffClubs();
    const role = clubs.find(({ clubId }) => clubId === this.clubId)?.role;
    if (role !== ClubStuffRole.BOSS) return false;
    const [isProfessional, isOffered] = await Promise.all([
      userState.hasActiveProfessionalSubscription(),
      getService(FeatureControlService).isClubSubscriptionFeatureEnabled(),
    ]);
    return isOffered && !isProfessional;
  }
}
