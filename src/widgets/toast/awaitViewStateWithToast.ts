import { ErrorCode } from '#/data/errors';
import type { ViewState } from '#/data/viewState';
import { showTextToast } from './toasts';

/** Shows a toast after a failure, and calls `onSuccess` with the data after a success. */
export async function awaitViewStateWithToast<Data>(
  pending: ViewState<Data> | Promise<ViewState<Data>>,
  onSuccess?: (data: Data) => unknown,
): Promise<ViewState<Data>> {
  const viewState = await pending;
  if (viewState.state === 'failed') showTextToast(describeFailure(viewState));
  if (viewState.state === 'success') await onSuccess?.(viewState.data);
  return viewState;
}

/** After a network error the action may still have happened, so the text must not ask for a retry. */
const describeFailure = ({ code, message }: ViewState<unknown>): string =>
  code === ErrorCode.network ? '出错了，没有等到答复' : (message ?? '出错了');
