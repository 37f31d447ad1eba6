import { requestContext } from '#/data/requestContext';
import { awaitWithRetryPolicy } from '#/data/retry';
import { wrapAsViewState } from '#/data/viewState';
import { showTextToast } from './toasts';

/** Retries for a while without blocking the user, then shows `failureText`. Resolves with true after a success. */
export async function sendInBackground(
  call: () => Promise<unknown>,
  failureText: string,
): Promise<boolean> {
  const { sessionEnd } = requestContext;
  const { state } = await wrapAsViewState(
    awaitWithRetryPolicy(call, { strategy: 'timeOut', intervalMs: 2000 }),
  );
  // Another user may have logged in meanwhile: don't show them this toast.
  if (state === 'failed' && !sessionEnd.aborted) showTextToast(failureText);
  return state === 'success';
}
