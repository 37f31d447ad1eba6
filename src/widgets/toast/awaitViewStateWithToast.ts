import type { ViewState } from '#/data/viewState';
import { showTextToast } from './toasts';

/** Tells the person about a failure; `onSuccess` gets the data of a success. */
export async function awaitViewStateWithToast<Data>(
  pending: ViewState<Data> | Promise<ViewState<Data>>,
  onSuccess?: (data: Data) => unknown,
): Promise<ViewState<Data>> {
  const viewState = await pending;
  if (viewState.state === 'failed') showTextToast(viewState.message ?? '出错了');
  if (viewState.state === 'success') await onSuccess?.(viewState.data);
  return viewState;
}
