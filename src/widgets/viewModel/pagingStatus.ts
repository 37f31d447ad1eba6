/*
 * Derives from a list's load state, items and cursor the one status that tells what its paging is
 * doing.
 */
import type { ViewStateKind } from '#/data/viewState';

/** The loading state of a paged list. */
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
  // The cursor counts only after success. While loading, a list with items is never complete, even
  // if its cursor is missing.
  return state === 'success' && !nextCursor ? 'complete' : 'moreToCome';
}
