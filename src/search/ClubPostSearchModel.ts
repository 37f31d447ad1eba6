import { peltraClient } from '#/data/clients';
import { isViewStateEmpty } from '#/data/viewState';
import { clubLatestCampaigns } from '#/post/shared/campaignFacts';
import type { SearchPostResponse_Item } from '#/proto/gen/peltra/campaign_reading_pb';
import type { SearchClubResponse_Item } from '#/proto/gen/peltra/club_pb';
import { BaseViewModel } from '#/widgets/viewModel/BaseViewModel';
import { PagedListViewModel } from '#/widgets/viewModel/PagedListViewModel';

/** The campaigns or the clubs that one search has found. */
export class SearchResultsModel<Item> extends PagedListViewModel<Item[]> {
  constructor(private readonly search: () => Promise<{ items: Item[] }>) {
    super();
  }

  protected async load(): Promise<Item[]> {
    return (await this.search()).items;
  }
}

export interface SearchResults {
  clubs: SearchResultsModel<SearchClubResponse_Item>;
  posts: SearchResultsModel<SearchPostResponse_Item>;
}

export class ClubPostSearchModel extends BaseViewModel {
  /** Each search has new models, so late answers of the last search are ignored. */
  results: SearchResults | undefined;

  constructor(private readonly cityCode: string) {
    super();
  }

  override dispose(): void {
    this.resetSearchResults();
    super.dispose();
  }

  /** Resolves with the index of the only tab that isn't empty. A failed tab isn't: it may have results. */
  async searchClubsAndPosts(keyword: string): Promise<number | undefined> {
    this.resetSearchResults();
    clubLatestCampaigns.refresh();
    const clubs = new SearchResultsModel(() => peltraClient().callSearchClub({ name: keyword }));
    const { cityCode } = this;
    const posts = new SearchResultsModel(() =>
      peltraClient().callSearchPost({ cityCode, keyword }),
    );
    this.results = { clubs, posts };
    await Promise.all([clubs.reloadViewState(), posts.reloadViewState()]);
    const isLatest = this.results?.clubs === clubs;
    const areEmpty = [clubs, posts].map(({ viewState }) => isViewStateEmpty(viewState));
    return isLatest && areEmpty[0] !== areEmpty[1] ? areEmpty.indexOf(false) : undefined;
  }

  /** Clears the results, so that the page shows the history again. */
  resetSearchResults(): void {
    this.results?.clubs.dispose();
    this.results?.posts.dispose();
    this.results = undefined;
    this.notify();
  }
}
