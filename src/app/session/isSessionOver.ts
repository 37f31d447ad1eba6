import { create } from '@bufbuild/protobuf';
import { ApiCallError } from '#/data/errors';
import { postRpc } from '#/data/postRpc';
import { requestContext } from '#/data/requestContext';

/**
 * Requests the user's own profile, which the backend refuses only for an invalid session. Undefined if the request
 * fails otherwise.
 */
export async function isSessionOver(): Promise<boolean | undefined> {
  const channel = requestContext.channelForPackage('ov.peltra.v1');
  try {
    const { getProfileV2 } = (await import('#/proto/gen/peltra/peltra_pb')).PeltraService.method;
    const checkChannel = { ...channel, onSessionExpired: async () => undefined };
    await postRpc(checkChannel, getProfileV2, create(getProfileV2.input));
    return false;
  } catch (error) {
    return error instanceof ApiCallError && error.httpStatus === 401 ? true : undefined;
  }
}
