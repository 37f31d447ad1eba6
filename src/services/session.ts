import type { ViewState } from '#/data/viewState';
import type { DeactivateResponse, LoginResponse, LogoutResponse } from '#/proto/gen/peltra/auth_pb';
import { serviceKey } from './locator';
import type { Notifier } from './notifier';

/** The one record of who is signed in. */
export interface AppSession {
  /** Empty while nobody is signed in. */
  readonly token: string;
  readonly loginResponse: LoginResponse | undefined;
  /** Fires at every login, also when start-up restores the stored one. */
  readonly loginNotifier: Notifier;
  /** Fires when the person logs out or ends the account, not when a session expires. */
  readonly logoutNotifier: Notifier;

  /** Signs in; with `persist` the session survives a restart. Log-in pages choose their way on after it. */
  setSession(
    token: string,
    loginResponse: LoginResponse | undefined,
    options: { persist: boolean },
  ): Promise<void>;
  /** Signs out at the backend and here; the local session ends even when the backend can't be reached. */
  logoutSession(): Promise<ViewState<LogoutResponse>>;
  /** The backend refuses what is still on its way then, which is no end of a session by itself. */
  readonly isLoggingOut: boolean;
  /** Ends the account and, once the backend agrees, the local session as a log-out does. */
  deactivateAccount(
    challengeToken: string,
    verifyCode: string,
  ): Promise<ViewState<DeactivateResponse>>;
  /**
   * Pending while the account is being ended. The backend has forgotten the person by then, so a refusal
   * means nothing before this settles.
   */
  readonly deactivation: Promise<unknown> | undefined;
  /** Ends the local session only; does nothing when another login has taken the token's place. */
  clearSession(token?: string): Promise<void>;
  /** Something to undo while the session still stands, whichever way it ends. Its failure holds nothing up. */
  addFarewell(step: () => Promise<unknown>): void;
}

export const AppSession = serviceKey<AppSession>('AppSession');
