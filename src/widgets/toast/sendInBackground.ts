import { requestContext } from '#/data/requestContext';
import { awaitWithRetryPolicy } from '#/data/retry';
import { wrapAsViewState } from '#/data/viewState';
import { showTextToast } from './toasts';

/**
 * For what nobody has to wait for. It tries for a while, and says so when that doesn't help. Tells
 * whether it has arrived.
 */
export async function sendInBackground(
  call: () => Promise<unknown>,
  failureText: string,
): Promise<boolean> {
  const { sessionEnd } = requestContext;
  const { state } = await wrapAsViewState(
    awaitWithRetryPolicy(call, { strategy: 'timeOut', intervalMs: 2000 }),
  );
  // It means nothing to whoever has logged in meanwhile.
  if (state === 'failed' && !sessionEnd.aborted) showTextToast(failureText);
  return state === 'success';
}
