import type { ReactNode } from 'react';
import { EmptyStateView } from '../stateViews/EmptyStateView';
import { ErrorStateView } from '../stateViews/ErrorStateView';
import { LoadingView } from '../stateViews/LoadingView';
import type { CursorPagedViewModel } from '../viewModel/CursorPagedViewModel';
import { useViewModel } from '../viewModel/hooks';
import { pagingStatusOf } from '../viewModel/pagingStatus';
import { ItemList, type RowsProps } from './ItemList';
import { LoadMoreRow } from './LoadMoreRow';

interface PagedItemListProps<Item, Model> extends RowsProps<Item, Model> {
  loading?: ReactNode;
  empty?: ReactNode;
  /** Shown instead of the default error view with its retry button. */
  error?: ReactNode;
  /** Shown after the last page, such as a `NoMoreBanner`. */
  end?: ReactNode;
}

/** The items of a paged model, with its loading, empty and error views. Works in any scrolling element. */
export function PagedItemList<Item, Model extends CursorPagedViewModel<Item>>({
  model,
  loading = <LoadingView />,
  empty = <EmptyStateView />,
  error,
  end,
  ...rows
}: PagedItemListProps<Item, Model>) {
  const { viewState, reloadViewState, loadNextPage } = useViewModel(model);
  const { state, data } = viewState;
  const status = pagingStatusOf({ state, ...data });
  if (status === 'loadingFirstPage') return loading;
  if (status === 'firstPageFailed') {
    return error ?? <ErrorStateView failure={viewState} onRetry={() => reloadViewState()} />;
  }
  if (status === 'noItems' || !data) return empty;
  return (
    <>
      <ItemList items={data.items} model={model} {...rows} />
      {status === 'complete' ? end : <LoadMoreRow page={data} onLoad={loadNextPage} />}
    </>
  );
}
