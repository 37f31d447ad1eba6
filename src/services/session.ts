import type { ViewState } from '#/data/viewState';
import type { DeactivateResponse, LoginResponse, LogoutResponse } from '#/proto/gen/peltra/auth_pb';
import { serviceKey } from './locator';
import type { Notifier } from './notifier';

/** The session of the signed-in user. */
export interface AppSession {
  /** Empty while nobody is signed in. */
  readonly token: string;
  readonly loginResponse: LoginResponse | undefined;
  /** Fires at every login, also when the stored session is restored at the start. */
  readonly loginNotifier: Notifier;
  /** Fires at log-out and when the account is deleted, not when a session expires. */
  readonly logoutNotifier: Notifier;

  /** Signs in. With `persist` the session survives a restart. Doesn't navigate: log-in pages do that themselves. */
  setSession(
    token: string,
    loginResponse: LoginResponse | undefined,
    options: { persist: boolean },
  ): Promise<void>;
  /** Ends the session at the backend and here. The local session ends even when the backend can't be reached. */
  logoutSession(): Promise<ViewState<LogoutResponse>>;
  /** During a log-out, a 401 is expected and must not count as an expired session. */
  readonly isLoggingOut: boolean;
  /** Deletes the account. If the backend agrees, the local session ends as with a log-out. */
  deactivateAccount(
    challengeToken: string,
    verifyCode: string,
  ): Promise<ViewState<DeactivateResponse>>;
  /**
   * Pending while the account is being deleted. The backend may answer other calls with 401 meanwhile: wait for this
   * before you treat the session as expired.
   */
  readonly deactivation: Promise<unknown> | undefined;
  /**
   * Ends the local session after the backend has refused it. If the account was deleted by a request whose answer was
   * lost, also deletes its data on the phone.
   */
  endRefusedSession(): Promise<'expired' | 'deactivated'>;
  /** Ends the local session only. Does nothing if the session has another token by now. */
  clearSession(token?: string): Promise<void>;
  /**
   * Registers a step that runs before the session ends in any way, while calls still work. A failed step doesn't stop
   * the log-out. After an expired session, the same user most often logs in again.
   */
  beforeLogout(step: (isExpired: boolean) => Promise<unknown>): void;
  /** Set by the recorder. While it returns true, an expired session goes on: the log-in must not interrupt the user. */
  isUserBusy: () => boolean;
}

export const AppSession = serviceKey<AppSession>('AppSession');
