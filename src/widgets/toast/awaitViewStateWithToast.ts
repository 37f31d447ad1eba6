import { ErrorCode } from '#/data/errors';
import type { ViewState } from '#/data/viewState';
import { showTextToast } from './toasts';

/** Tells the person about a failure; `onSuccess` gets the data of a success. */
export async function awaitViewStateWithToast<Data>(
  pending: ViewState<Data> | Promise<ViewState<Data>>,
  onSuccess?: (data: Data) => unknown,
): Promise<ViewState<Data>> {
  const viewState = await pending;
  if (viewState.state === 'failed') showTextToast(describeFailure(viewState));
  if (viewState.state === 'success') await onSuccess?.(viewState.data);
  return viewState;
}

/** Without an answer an action may have happened all the same: nobody is asked to try again then. */
const describeFailure = ({ code, message }: ViewState<unknown>): string =>
  code === ErrorCode.network ? '出错了，没有等到答复' : (message ?? '出错了');
