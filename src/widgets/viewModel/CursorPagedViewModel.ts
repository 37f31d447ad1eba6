import { wrapAsViewState } from '#/data/viewState';
import { showLoadFailure } from '../toast/toasts';
import { PagedListViewModel } from './PagedListViewModel';

export interface FetchedPage<Item> {
  items: Item[];
  /** Empty on the last page. */
  nextCursor: string;
  /** The size of the whole list, if the backend returns it. */
  total?: number | undefined;
}

export interface PagedItems<Item> extends FetchedPage<Item> {
  /** The next page has failed to load: the list ends with a retry row. */
  loadFailed: boolean;
  loadingMore: boolean;
}

/** A list that is loaded page by page. */
export abstract class CursorPagedViewModel<Item> extends PagedListViewModel<PagedItems<Item>> {
  protected readonly pageSize: number = 20;

  protected abstract fetchPage(cursor: string, limit: number): Promise<FetchedPage<Item>>;

  get hasMore(): boolean {
    return this.viewState.data?.nextCursor !== '';
  }

  /** Called when the end of the list comes into view, and by the retry row. */
  readonly loadNextPage = async (): Promise<void> => {
    if (this.isBusy || !this.hasMore) return;
    const shown = this.viewState.data;
    if (!shown) return this.setViewStateFailed('列表原始数据为空');
    this.setViewStateSuccess({ ...shown, loadFailed: false, loadingMore: true });
    await this.startLoad(() => this.loadPageAfter(shown));
    if (this.hasFailureToast && this.viewState.data?.loadFailed) showLoadFailure();
  };

  /** For `useRefreshOnReturn`. After the first page, the rows stay: the user would lose their place. */
  readonly refreshOnReturn = async (): Promise<void> => {
    const shown = this.viewState.data;
    if (shown && (shown.loadingMore || shown.items.length > this.pageSize)) return;
    const present = await this.load().catch(() => undefined);
    if (present && this.viewState.data === shown) this.showNews(present);
  };

  protected showNews(present: PagedItems<Item>): void {
    this.setViewStateSuccess(present);
  }

  /** Reloads changed items in place. Removes an item if `fetchItem` resolves with undefined, keeps it on failure. */
  protected async replaceItems(
    hasChanged: (item: Item) => boolean,
    fetchItem: (item: Item) => Promise<Item | undefined>,
  ): Promise<void> {
    const changed = this.viewState.data?.items.filter(hasChanged) ?? [];
    const fetched = new Map<Item, Item | undefined>();
    await Promise.all(
      changed.map(async (item) => {
        const { state, data } = await wrapAsViewState(fetchItem(item));
        if (state === 'success') fetched.set(item, data);
      }),
    );
    // Read the list again: it may have more pages now. After a refresh its items are new objects and stay.
    const shown = this.viewState.data;
    if (!shown || fetched.size === 0) return;
    const items = shown.items.flatMap((item) =>
      fetched.has(item) ? (fetched.get(item) ?? []) : item,
    );
    if (items.length === 0) return this.refresh();
    this.setViewStateSuccess({ ...shown, items });
  }

  /** Removes items after an action, and keeps the scroll position. */
  protected removeItems(isGone: (item: Item) => boolean): void {
    const shown = this.viewState.data;
    if (!shown) return;
    const items = shown.items.filter((item) => !isGone(item));
    const total = shown.total && shown.total - (shown.items.length - items.length);
    const rest = { ...shown, items, total };
    this.setViewStateSuccess(rest);
    // A running request may still return the removed items, so start it again.
    if (shown.loadingMore) void this.startLoad(() => this.loadPageAfter(rest));
    else if (this.isBusy || items.length === 0) void this.refresh();
  }

  protected async load(): Promise<PagedItems<Item>> {
    return toPagedItems(await this.fetchPage('', this.pageSize));
  }

  protected override get hasContent(): boolean {
    return Boolean(this.viewState.data?.items.length);
  }

  protected override handleLoadError(error: unknown): void {
    super.handleLoadError(error);
    const shown = this.viewState.data;
    if (shown) this.setViewStateSuccess({ ...shown, loadingMore: false });
  }

  private async loadPageAfter(shown: PagedItems<Item>): Promise<PagedItems<Item>> {
    try {
      const page = await this.fetchPage(shown.nextCursor, this.pageSize);
      const { items } = this.viewState.data ?? shown;
      return toPagedItems({ ...page, items: [...items, ...page.items] });
    } catch {
      return { ...(this.viewState.data ?? shown), loadFailed: true, loadingMore: false };
    }
  }
}

function toPagedItems<Item>(page: FetchedPage<Item>): PagedItems<Item> {
  return { ...page, loadFailed: false, loadingMore: false };
}
