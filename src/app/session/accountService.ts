/*
 * Ends the session first and opens the log-in page afterwards, in place of all open pages.
 */
import { navigation } from '#/navigation/navigator';
import type { AccountService } from '#/services/accountService';
import { getService } from '#/services/locator';
import { AppSession } from '#/services/session';
import { resumeAccountDeactivation, startAccountDeactivation } from './accountDeactivation';

export const accountService: AccountService = {
  showLoginPage: () => navigation.popAllAndGo('/unauth'),

  async logoutAndShowLogin() {
    // The returned state is ignored: a failed request must not keep the user from the log-in page.
    await getService(AppSession).logoutSession();
    await accountService.showLoginPage();
  },

  startAccountDeactivation,
  resumeAccountDeactivation,
};
