import { maxOnceOnlyMs, type RpcCallOptions } from '#/data/postRpc';
import { wrapAsViewState } from '#/data/viewState';
import { tellChange } from '#/services/changes';
import { awaitViewStateWithToast } from '#/widgets/toast/awaitViewStateWithToast';

/** Sends a change with the options that it needs. */
export type SendChange<Answer> = (options: RpcCallOptions) => Promise<Answer>;

/**
 * For each change of a club. Waits as long as it may still happen, and says why it has failed. True after a
 * success. Only the staff name the club in the options: members don't act for it.
 */
export async function changeClub<Answer>(
  clubId: string,
  send: SendChange<Answer>,
  onSuccess?: (answer: Answer) => unknown,
): Promise<boolean> {
  const call = send({ clubId, timeoutMs: maxOnceOnlyMs });
  const { state } = await awaitViewStateWithToast(wrapAsViewState(call), onSuccess);
  tellChange('club', clubId);
  return state === 'success';
}
