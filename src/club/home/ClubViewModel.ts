import { peltraClient } from '#/data/clients';
import { MerchantRepository } from '#/merchant/shared/MerchantRepository';
import { isAccountOpen } from '#/merchant/shared/reviewedAccount';
import { CampaignListViewModel } from '#/post/shared/CampaignListViewModel';
import { type CampaignItem, listCampaignItems } from '#/post/shared/campaignItem';
import { CampaignKind } from '#/proto/gen/peltra/campaign_pb';
import type { ClubStuff } from '#/proto/gen/peltra/club_stuff_pb';
import type { FetchedPage } from '#/widgets/viewModel/CursorPagedViewModel';
import { PagedListViewModel } from '#/widgets/viewModel/PagedListViewModel';
import { checkUpgradeOffer } from '../shared/checkUpgradeOffer';

/** Decimal text in yuan, as the backend returns it; undefined if it couldn't be loaded. */
export interface Income {
  earned?: string;
  balance?: string;
}

/** The sections between the club's name and its campaigns. */
export interface ClubParts {
  staff: readonly ClubStuff[];
  /** Only for the owner, and only when the payment account is open. */
  income: Income | undefined;
  isUpgradeOffered: boolean;
}

export type CampaignTab = 'ongoing' | 'finished';

/** Loads all sections together and leaves out those that fail, so that the page below doesn't jump. */
export class ClubViewModel extends PagedListViewModel<ClubParts> {
  readonly campaigns: Record<CampaignTab, ClubCampaigns>;
  shownTab: CampaignTab = 'ongoing';

  constructor(
    readonly clubId: string,
    private readonly isOwn: boolean,
  ) {
    super();
    this.campaigns = {
      ongoing: this.track(new ClubCampaigns(clubId, false)),
      finished: this.track(new ClubCampaigns(clubId, true)),
    };
  }

  override onStart(): void {
    void this.refreshAll();
  }

  readonly refreshAll = async (): Promise<void> => {
    await Promise.all([this.refresh(), this.campaigns[this.shownTab].refresh()]);
  };

  /** Each tab keeps its list while it is hidden, and refreshes it when it is shown again. */
  readonly selectTab = (tab: CampaignTab): void => {
    if (tab === this.shownTab) return;
    this.shownTab = tab;
    this.notify();
    void this.campaigns[tab].refresh();
  };

  protected async load(): Promise<ClubParts> {
    const { clubId, isOwn } = this;
    const shown = this.viewState.data;
    const [staff, income, isUpgradeOffered] = await Promise.all([
      fetchStaff(clubId).catch(() => shown?.staff ?? []),
      isOwn ? fetchIncome(clubId).catch(() => shown?.income) : undefined,
      isOwn && checkUpgradeOffer(clubId).catch(() => shown?.isUpgradeOffered ?? false),
    ]);
    return { staff, income, isUpgradeOffered };
  }
}

class ClubCampaigns extends CampaignListViewModel {
  protected override readonly pageSize = 10;

  constructor(
    private readonly clubId: string,
    private readonly isFinished: boolean,
  ) {
    super();
  }

  protected async fetchPage(cursor: string, limit: number): Promise<FetchedPage<CampaignItem>> {
    const { items, nextCursor } = await peltraClient().callListCampaignsByCreatorId({
      id: this.clubId,
      pagination: { cursor, limit },
      isFinished: this.isFinished,
      campaignKind: CampaignKind.CREATE_TEAM,
    });
    return { items: listCampaignItems(items), nextCursor };
  }
}

/** A slow section is left out: the campaigns below it must not wait. */
const partOptions = { timeoutMs: 5000 };

async function fetchStaff(clubId: string): Promise<ClubStuff[]> {
  const { clubStuffs } = await peltraClient().callListClubStuffs({ clubId }, partOptions);
  return clubStuffs;
}

/** The response contains a bank account number. Return only the values that the card shows. */
async function fetchIncome(clubId: string): Promise<Income | undefined> {
  const merchant = new MerchantRepository(clubId, partOptions);
  if (!isAccountOpen(await merchant.loadMerchantInfo())) return undefined;
  return merchant.loadAccount().then(
    ({ summaryIncome, settleBalance }) => ({ earned: summaryIncome, balance: settleBalance }),
    () => ({}),
  );
}
