import type { ViewState } from '#/data/viewState';
import { serviceKey } from './locator';

export interface AccountService {
  /** Leaves the log-in page as the only page. */
  showLoginPage(): Promise<void>;
  /** Ends on the log-in page whatever the backend answers; the result tells how its call went. */
  logoutAndShowLogin(): Promise<ViewState<boolean>>;
  /** Asks whether the person means it, lets them prove it with an SMS code, and ends the account. */
  startAccountDeactivation(): Promise<void>;
}

export const AccountService = serviceKey<AccountService>('AccountService');
