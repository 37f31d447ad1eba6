import { serviceKey } from './locator';

export interface AccountService {
  /** Closes all other pages. */
  showLoginPage(): Promise<void>;
  /** Ends on the log-in page, also if the backend can't be reached: the session on this phone is over in any case. */
  logoutAndShowLogin(): Promise<void>;
  /** Asks for confirmation and an SMS code, then deletes the account. */
  startAccountDeactivation(): Promise<void>;
  /** Opens the page for the code again after the phone has closed it. */
  resumeAccountDeactivation(): Promise<void>;
}

export const AccountService = serviceKey<AccountService>('AccountService');
