import { AccountService } from '#/services/accountService';
import { getService } from '#/services/locator';
import type { AppSession } from '#/services/session';
import { showTextToast } from '#/widgets/toast/toasts';

/** Many calls may be refused at once, and their answers may come late: the person hears of it once. */
const quietPeriod = 10_000;

/** Answers calls that the backend refused for their session. */
export function createSessionExpiredHandler(session: AppSession) {
  let isHandling = false;
  let lastHandled = Number.NEGATIVE_INFINITY;

  return async (sentToken: string): Promise<void> => {
    const isPresentLogin = sentToken !== '' && sentToken === session.token;
    if (isHandling || !isPresentLogin || performance.now() - lastHandled <= quietPeriod) return;

    isHandling = true;
    lastHandled = performance.now();
    try {
      await session.clearSession(sentToken);
      await getService(AccountService).showLoginPage();
      showTextToast('登录已失效，请重新登录');
    } finally {
      isHandling = false;
    }
  };
}
