import { serviceKey } from './locator';

export interface AccountService {
  /** Leaves the log-in page as the only page. */
  showLoginPage(): Promise<void>;
  /** Ends on the log-in page whatever the backend answers: nobody is signed in on this phone then. */
  logoutAndShowLogin(): Promise<void>;
  /** Asks whether the person means it, lets them prove it with an SMS code, and ends the account. */
  startAccountDeactivation(): Promise<void>;
}

export const AccountService = serviceKey<AccountService>('AccountService');
