/*
 * Logs out by ending the session before the log-in page replaces all open pages.
 */
import { navigation } from '#/navigation/navigator';
import type { AccountService } from '#/services/accountService';
import { getService } from '#/services/locator';
import { AppSession } from '#/services/session';
import { resumeAccountDeactivation, startAccountDeactivation } from './accountDeactivation';

export const accountActions: AccountService = {
  showLoginPage: () => navigation.popAllAndGo('/unauth'),

  async logoutAndShowLogin() {
    // An unreachable backend yields a failed state and no rejection, so the next line still runs.
    await getService(AppSession).logoutSession();
    await accountActions.showLoginPage();
  },

  startAccountDeactivation,
  resumeAccountDeactivation,
};
