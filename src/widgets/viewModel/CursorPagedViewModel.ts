import { wrapAsViewState } from '#/data/viewState';
import { PagedListViewModel } from './PagedListViewModel';

export interface FetchedPage<Item> {
  items: Item[];
  /** Empty when this page is the last one. */
  nextCursor: string;
  /** Of the whole list, where the backend counts it. */
  total?: number | undefined;
}

export interface PagedItems<Item> extends FetchedPage<Item> {
  /** The last try for a further page failed: the list ends with a way to try again. */
  loadFailed: boolean;
  loadingMore: boolean;
}

/** A list that comes page by page. */
export abstract class CursorPagedViewModel<Item> extends PagedListViewModel<PagedItems<Item>> {
  protected readonly pageSize: number = 20;

  protected abstract fetchPage(cursor: string, limit: number): Promise<FetchedPage<Item>>;

  get hasMore(): boolean {
    return this.viewState.data?.nextCursor !== '';
  }

  /** For the list's end when it comes into view, and for its retry row. */
  readonly loadNextPage = async (): Promise<void> => {
    if (this.isBusy || !this.hasMore) return;
    const shown = this.viewState.data;
    if (!shown) return this.setViewStateFailed('列表原始数据为空');
    this.setViewStateSuccess({ ...shown, loadFailed: false, loadingMore: true });
    await this.startLoad(() => this.loadPageAfter(shown));
  };

  /**
   * Asks anew for those of the items that have changed, and puts the answers in their places. An item
   * without an answer is gone; one that can't be asked for stays as it is.
   */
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
    // Further pages may have come meanwhile; a refresh has brought other items, and none is replaced.
    const shown = this.viewState.data;
    if (!shown || fetched.size === 0) return;
    const items = shown.items.flatMap((item) =>
      fetched.has(item) ? (fetched.get(item) ?? []) : item,
    );
    if (items.length === 0) return this.refresh();
    this.setViewStateSuccess({ ...shown, items });
  }

  /** Takes out what an action has ended, and keeps the place in the list. */
  protected removeItems(isGone: (item: Item) => boolean): void {
    const shown = this.viewState.data;
    if (!shown) return;
    const items = shown.items.filter((item) => !isGone(item));
    const total = shown.total && shown.total - (shown.items.length - items.length);
    const rest = { ...shown, items, total };
    this.setViewStateSuccess(rest);
    // An answer that is on its way may still know what is gone.
    if (shown.loadingMore) void this.startLoad(() => this.loadPageAfter(rest));
    else if (this.isBusy || items.length === 0) void this.refresh();
  }

  protected async load(): Promise<PagedItems<Item>> {
    return toPagedItems(await this.fetchPage('', this.pageSize));
  }

  protected override handleLoadError(error: unknown): void {
    const shown = this.viewState.data;
    if (!shown?.items.length) {
      this.setViewStateFailed(error);
      return;
    }
    super.handleLoadError(error);
    this.setViewStateSuccess({ ...shown, loadingMore: false });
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
