import { peltraClient } from '#/data/clients';
import { userKeyValueCache } from '#/data/stores/keyValueCache';
import { clubLatestCampaigns } from '#/post/shared/campaignFacts';
import type { SearchPostResponse_Item } from '#/proto/gen/peltra/campaign_reading_pb';
import type { SearchClubResponse_Item } from '#/proto/gen/peltra/club_pb';
import { showConfirmDialog } from '#/widgets/dialog/confirmDialog';
import { BaseViewModel } from '#/widgets/viewModel/BaseViewModel';
import { PagedListViewModel } from '#/widgets/viewModel/PagedListViewModel';

const historyKey = 'searched_club';
const historySize = 10;

/** What one search finds of one kind. */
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
  /** The latest keyword first. */
  history: string[] = [];
  /** Every search has its own, so that no late answer lands in those of the next. */
  results: SearchResults | undefined;

  constructor(private readonly cityCode: string) {
    super();
  }

  override async onStart(): Promise<void> {
    const stored = await userKeyValueCache.readKeyValueStringList(historyKey);
    if (!stored) return;
    this.history = keepLatest([...this.history, ...stored]);
    this.notify();
  }

  override dispose(): void {
    this.resetSearchResults();
    super.dispose();
  }

  searchClubsAndPosts(keyword: string): void {
    this.resetSearchResults();
    clubLatestCampaigns.refresh();
    const clubs = new SearchResultsModel(() => peltraClient().callSearchClub({ name: keyword }));
    const { cityCode } = this;
    const posts = new SearchResultsModel(() =>
      peltraClient().callSearchPost({ cityCode, keyword }),
    );
    this.results = { clubs, posts };
    clubs.onStart();
    posts.onStart();
  }

  /** Leads back to the history. */
  resetSearchResults(): void {
    this.results?.clubs.dispose();
    this.results?.posts.dispose();
    this.results = undefined;
    this.notify();
  }

  async addSearchHistory(keyword: string): Promise<void> {
    this.history = keepLatest([keyword, ...this.history]);
    this.notify();
    await userKeyValueCache.putKeyValue(historyKey, this.history);
  }

  readonly clearClubSearchHistory = async (): Promise<void> => {
    const answer = await showConfirmDialog('确定删除全部搜索记录？');
    if (answer === 'left') return;
    await userKeyValueCache.removeKeyValue(historyKey);
    this.history = [];
    this.notify();
  };
}

const keepLatest = (keywords: string[]) => [...new Set(keywords)].slice(0, historySize);
