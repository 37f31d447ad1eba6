import { rememberDestination } from '#/app/destination';
import { type SessionExpiredHook, sessionExpiredText } from '#/data/requestContext';
import { navigation } from '#/navigation/navigator';
import { AccountService } from '#/services/accountService';
import { getService } from '#/services/locator';
import type { AppSession } from '#/services/session';
import { showTextToast } from '#/widgets/toast/toasts';
import { isSessionOver } from './isSessionOver';

const expiredInWorkoutText = '登录已失效，运动照常记录，结束后请重新登录';

/**
 * Handles 401 responses. A single service may refuse a valid session, so the session ends only if the user's own
 * profile is refused, too. Simultaneous 401 responses share one check, and the user gets one message. While they are
 * busy with a workout, the session ends at a later response.
 */
export function createSessionExpiredHandler(session: AppSession): SessionExpiredHook {
  let check: { token: string; isOver: Promise<boolean> } | undefined;
  /** The last tokens whose end was announced, and whose session was ended. */
  let announced = '';
  let ended = '';

  async function checkSession(): Promise<boolean> {
    const isOver = (await isSessionOver()) === true;
    // If the session is over, keep the result for late responses.
    if (!isOver) check = undefined;
    return isOver;
  }

  function endOnce(token: string): void {
    if (token !== session.token || session.isLoggingOut || token === ended) return;
    if (!session.isUserBusy()) {
      ended = token;
      void endSession(session);
    } else if (token !== announced) {
      announced = token;
      showTextToast(expiredInWorkoutText);
    }
  }

  return async (sentToken) => {
    if (sentToken !== session.token) return sessionExpiredText;
    if (check?.token !== sentToken) check = { token: sentToken, isOver: checkSession() };
    if (!(await check.isOver)) return undefined;
    endOnce(sentToken);
    return session.isUserBusy() ? expiredInWorkoutText : sessionExpiredText;
  };
}

async function endSession(session: AppSession): Promise<void> {
  const { token } = session;
  // While an account is being deleted, its calls are refused before the user gets the answer.
  await session.deactivation;
  if (token !== session.token) return;
  const pages = navigation.getPages();
  const userId = session.loginResponse?.profile?.id;
  const reason = await session.endRefusedSession();
  // Most often the same user logs in again. They then continue on the same pages.
  if (reason === 'expired') {
    for (const { state } of pages) rememberDestination(state.location, userId);
  }
  await getService(AccountService).showLoginPage();
  showTextToast(reason === 'expired' ? sessionExpiredText : '账号已注销');
}
