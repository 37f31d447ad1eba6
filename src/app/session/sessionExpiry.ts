import { create } from '@bufbuild/protobuf';
import { rememberDestination } from '#/app/destination';
import { ApiCallError } from '#/data/errors';
import { postRpc } from '#/data/postRpc';
import { requestContext, type SessionExpiredHook } from '#/data/requestContext';
import { navigation } from '#/navigation/navigator';
import { AccountService } from '#/services/accountService';
import { getService } from '#/services/locator';
import type { AppSession } from '#/services/session';
import { showTextToast } from '#/widgets/toast/toasts';

/**
 * Answers calls that the backend refused for their session. A side service may refuse a session that
 * still stands, so it ends only when the person's own profile is refused too. Calls refused at the
 * same time share that check, and the person hears of the end once.
 */
export function createSessionExpiredHandler(session: AppSession): SessionExpiredHook {
  let check: { token: string; isOver: Promise<boolean> } | undefined;

  async function checkSession(token: string): Promise<boolean> {
    const isOver = await isSessionOver();
    // The check of a session that is over stays: whatever comes late has its answer.
    if (!isOver) check = undefined;
    else if (token === session.token && !session.isLoggingOut) void endSession(session);
    return isOver;
  }

  return async (sentToken) => {
    if (sentToken !== session.token) return true;
    if (check?.token !== sentToken) check = { token: sentToken, isOver: checkSession(sentToken) };
    return check.isOver;
  };
}

async function endSession(session: AppSession): Promise<void> {
  // Most often it is the same person who logs in again, and goes on where they were.
  for (const { state } of navigation.getPages()) rememberDestination(state.location);
  await session.clearSession();
  await getService(AccountService).showLoginPage();
  showTextToast('登录已失效，请重新登录');
}

/** Without a clear answer the session goes on. */
async function isSessionOver(): Promise<boolean> {
  const channel = requestContext.channelForPackage('ov.peltra.v1');
  try {
    const { getProfileV2 } = (await import('#/proto/gen/peltra/peltra_pb')).PeltraService.method;
    const checkChannel = { ...channel, onSessionExpired: async () => true };
    await postRpc(checkChannel, getProfileV2, create(getProfileV2.input));
    return false;
  } catch (error) {
    return error instanceof ApiCallError && error.httpStatus === 401;
  }
}
