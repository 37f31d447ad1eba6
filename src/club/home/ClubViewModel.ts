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

/** Decimal numbers as text, as the backend gives them; nothing when it doesn't. */
export interface Income {
  earned?: string;
  balance?: string;
}

/** What stands between a club's name and its campaigns. */
export interface ClubParts {
  staff: readonly ClubStuff[];
  /** Only for the owner, once their account is open. */
  income: Income | undefined;
  isUpgradeOffered: boolean;
}

export type CampaignTab = 'ongoing' | 'finished';

/** The parts come together, and what isn't there by then stays away: nothing below them jumps. */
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

  /** Each tab keeps what it has while the other one is shown, and asks anew when it is back. */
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

/** What takes longer is left out: the campaigns matter more. */
const partOptions = { timeoutMs: 5000 };

async function fetchStaff(clubId: string): Promise<ClubStuff[]> {
  const { clubStuffs } = await peltraClient().callListClubStuffs({ clubId }, partOptions);
  return clubStuffs;
}

/** The answer holds a bank number: nothing of it is kept but what the card shows. */
async function fetchIncome(clubId: string): Promise<Income | undefined> {
  const merchant = new MerchantRepository(clubId, partOptions);
  if (!isAccountOpen(await merchant.loadMerchantInfo())) return undefined;
  return merchant.loadAccount().then(
    ({ summaryIncome, settleBalance }) => ({ earned: summaryIncome, balance: settleBalance }),
    () => ({}),
  );
}
