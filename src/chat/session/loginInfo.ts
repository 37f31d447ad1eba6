import { authClient } from '#/data/clients';
import { awaitWithRetryPolicy } from '#/data/retry';
import { storedMessage } from '#/data/storedMessage';
import type { KeyValueBox } from '#/data/stores/keyValueCache';
import { newSuccessViewState } from '#/data/viewState';
import { type LoginImResponse, LoginImResponseSchema } from '#/proto/gen/peltra/auth_pb';

const storedInfo = (box: KeyValueBox) => storedMessage(LoginImResponseSchema, box, 'im_login_info');

/** The cached chat account, so that a start needs no network. */
export async function readCachedImLoginInfo(
  box: KeyValueBox,
): Promise<LoginImResponse | undefined> {
  return (await storedInfo(box).reader()).data;
}

export async function fetchImLoginInfo(box: KeyValueBox): Promise<LoginImResponse> {
  const client = authClient();
  const info = await awaitWithRetryPolicy(() => client.callLoginIm(), {
    strategy: 'numberOfRetries',
    intervalMs: 200,
  });
  await storedInfo(box).writer(newSuccessViewState(info));
  return info;
}
