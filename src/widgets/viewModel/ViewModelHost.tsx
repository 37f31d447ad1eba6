import type { ReactNode } from 'react';
import { isViewStateEmpty, type ViewState } from '#/data/viewState';
import { ErrorStateView } from '../stateViews/ErrorStateView';
import { LoadingView } from '../stateViews/LoadingView';
import { useViewModel } from './hooks';
import type { PagedListViewModel } from './PagedListViewModel';

interface StateViews {
  loading?: ReactNode;
  empty?: ReactNode;
  /** In place of the usual error view with its retry button. */
  error?: ReactNode;
}

interface ViewStateViewProps<Data> extends StateViews {
  viewState: ViewState<Data>;
  onRetry?: () => unknown;
  children: (data: Data) => ReactNode;
}

/** Draws the outcome of a load: on its way, nothing there, failed, or the data. */
export function ViewStateView<Data>({
  viewState,
  onRetry,
  children,
  loading = <LoadingView />,
  empty = null,
  error,
}: ViewStateViewProps<Data>) {
  if (isViewStateEmpty(viewState)) return empty;
  if (viewState.state === 'failed') {
    return error ?? <ErrorStateView failure={viewState} onRetry={onRetry} />;
  }
  if (viewState.state !== 'success') return loading;
  return children(viewState.data);
}

interface ViewModelHostProps<Data> extends StateViews {
  model: PagedListViewModel<Data>;
  children: (data: Data) => ReactNode;
}

/** Draws the one load of a view model; its error view loads anew. */
export function ViewModelHost<Data>({ model, children, ...views }: ViewModelHostProps<Data>) {
  const { viewState, reloadViewState } = useViewModel(model);
  return (
    <ViewStateView viewState={viewState} onRetry={() => reloadViewState()} {...views}>
      {children}
    </ViewStateView>
  );
}
