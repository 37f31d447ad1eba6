import { onceOnlyTimeoutMs, type RpcCallOptions } from '#/data/postRpc';
import { wrapAsViewState } from '#/data/viewState';
import { tellChange } from '#/services/changes';
import { awaitViewStateWithToast } from '#/widgets/toast/awaitViewStateWithToast';

/** Sends the request with the given options. */
export type SendChange<Answer> = (options: RpcCallOptions) => Promise<Answer>;

/**
 * Use it for every change of a club. Waits for `onceOnlyTimeoutMs`, shows a toast on failure and tells the other pages.
 * Resolves with true after a success. Staff requests need all options. Requests of members use only `timeoutMs`, since
 * members don't act for the club.
 */
export async function changeClub<Answer>(
  clubId: string,
  send: SendChange<Answer>,
  onSuccess?: (answer: Answer) => unknown,
): Promise<boolean> {
  const call = send({ clubId, timeoutMs: onceOnlyTimeoutMs });
  const { state } = await awaitViewStateWithToast(wrapAsViewState(call), onSuccess);
  tellChange('club', clubId);
  return state === 'success';
}
