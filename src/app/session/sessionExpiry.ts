import { rememberDestination } from '#/app/destination';
import type { SessionExpiredHook } from '#/data/requestContext';
import { navigation } from '#/navigation/navigator';
import { AccountService } from '#/services/accountService';
import { getService } from '#/services/locator';
import type { AppSession } from '#/services/session';
import { showTextToast } from '#/widgets/toast/toasts';
import { isSessionOver } from './isSessionOver';

/**
 * Answers calls that the backend refused for their session. A side service may refuse a session that
 * still stands, so it ends only when the person's own profile is refused too. Calls refused at the
 * same time share that check, and the person hears of the end once.
 */
export function createSessionExpiredHandler(session: AppSession): SessionExpiredHook {
  let check: { token: string; isOver: Promise<boolean> } | undefined;

  async function checkSession(token: string): Promise<boolean> {
    const isOver = (await isSessionOver()) === true;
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
  const { token } = session;
  // An account that is being ended is refused before the person has the answer.
  await session.deactivation;
  if (token !== session.token) return;
  const pages = navigation.getPages();
  const reason = await session.endRefusedSession();
  // Most often it is the same person who logs in again, and goes on where they were.
  if (reason === 'expired') for (const { state } of pages) rememberDestination(state.location);
  await getService(AccountService).showLoginPage();
  showTextToast(reason === 'expired' ? '登录已失效，请重新登录' : '账号已注销');
}
