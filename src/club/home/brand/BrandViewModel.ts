/*
 * Loads a brand's photos and partners as one value and its campaigns as a separate paged list. The
 * page's model creates and tracks the list, and starts both loads together. A failed request for
 * photos or partners falls back to the data already shown.
 */
import { brandClient } from '#/data/clients';
import { CampaignListViewModel } from '#/post/shared/CampaignListViewModel';
import { type CampaignItem, listCampaignItems } from '#/post/shared/campaignItem';
import type { ObjectInfo } from '#/proto/gen/peltra/common_pb';
import type { FetchedPage } from '#/widgets/viewModel/CursorPagedViewModel';
import { PagedListViewModel } from '#/widgets/viewModel/PagedListViewModel';
import { fetchPartners, type Partner } from '../../partners/ClubPartnersViewModel';
import { fetchClubPhotos } from '../../shared/album/ClubAlbumViewModel';
import { wallSize } from './arrangeWall';

export interface BrandParts {
  photos: readonly ObjectInfo[];
  partners: readonly Partner[];
  /**
   * The total from the backend, or the number of loaded partners if there is no total.
   */
  partnerCount: number;
}

/** Loads all sections together and leaves out those that fail, so that the page below doesn't jump. */
export class BrandViewModel extends PagedListViewModel<BrandParts> {
  readonly campaigns: BrandCampaigns;

  constructor(private readonly clubId: string) {
    super();
    this.campaigns = this.track(new BrandCampaigns(clubId));
  }

  override onStart(): void {
    void this.refreshAll();
  }

  readonly refreshAll = async (): Promise<void> => {
    // The two run side by side, and the promise ends only when both have, so a refresh indicator
    // can wait for it.
    await Promise.all([this.refresh(), this.campaigns.refresh()]);
  };

  protected async load(): Promise<BrandParts> {
    // Taken before the requests start. If the photos fail on a later refresh, the old ones stay
    // while new partners are still used; on the first load the fallback is an empty list.
    const shown = this.viewState.data;
    const [photos, partners] = await Promise.all([
      fetchClubPhotos(this.clubId, '', wallSize).catch(() => ({ items: shown?.photos ?? [] })),
      fetchPartners(this.clubId, '', 20).catch(() => ({
        items: shown?.partners ?? [],
        total: shown?.partnerCount,
      })),
    ]);
    return {
      photos: photos.items,
      partners: partners.items,
      partnerCount: partners.total ?? partners.items.length,
    };
  }
}

class BrandCampaigns extends CampaignListViewModel {
  constructor(private readonly clubId: string) {
    super();
  }

  protected async fetchPage(cursor: string, limit: number): Promise<FetchedPage<CampaignItem>> {
    const request = { clubId: this.clubId, pagination: { cursor, limit } };
    const { items, nextCursor, total } = await brandClient().callListPosts(request);
    return { items: listCampaignItems(items), nextCursor, total };
  }
}
