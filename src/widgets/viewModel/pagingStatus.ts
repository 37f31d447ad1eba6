import type { ViewStateKind } from '#/data/viewState';

/** A list on its way through its pages, as a view that loads while it scrolls sees it. */
export interface PagedListState {
  state: ViewStateKind;
  items?: readonly unknown[] | undefined;
  nextCursor?: string | undefined;
}

export type PagingStatus =
  | 'loadingFirstPage'
  | 'firstPageFailed'
  | 'noItems'
  | 'moreToCome'
  | 'laterPageFailed'
  | 'complete';

export function pagingStatusOf({ state, items, nextCursor }: PagedListState): PagingStatus {
  if (!items?.length) {
    if (state === 'failed') return 'firstPageFailed';
    return state === 'init' || state === 'loading' ? 'loadingFirstPage' : 'noItems';
  }
  if (state === 'failed') return 'laterPageFailed';
  return state === 'success' && !nextCursor ? 'complete' : 'moreToCome';
}
