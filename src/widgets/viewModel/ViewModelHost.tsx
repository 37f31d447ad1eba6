import type { ReactNode } from 'react';
import { isViewStateEmpty, type ViewState } from '#/data/viewState';
import { ErrorStateView } from '../stateViews/ErrorStateView';
import { LoadingView } from '../stateViews/LoadingView';
import { useViewModel } from './hooks';
import type { PagedListViewModel } from './PagedListViewModel';

interface StateViews {
  loading?: ReactNode;
  empty?: ReactNode;
  /** Shown instead of the default error view with its retry button. */
  error?: ReactNode;
}

interface ViewStateViewProps<Data> extends StateViews {
  viewState: ViewState<Data>;
  onRetry?: () => unknown;
  children: (data: Data) => ReactNode;
}

/** Renders a `ViewState`: the loading, empty or error view, or the data. */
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

/** Renders the `ViewState` of a view model. The error view reloads it. */
export function ViewModelHost<Data>({ model, children, ...views }: ViewModelHostProps<Data>) {
  const { viewState, reloadViewState } = useViewModel(model);
  return (
    <ViewStateView viewState={viewState} onRetry={() => reloadViewState()} {...views}>
      {children}
    </ViewStateView>
  );
}
