import { authClient } from '#/data/clients';
import { Lock } from '#/data/lock';
import { requestContext } from '#/data/requestContext';
import { getAuthConfig, getClubConfig } from '#/data/stores/configDatabase';
import { userKeyValueCache } from '#/data/stores/keyValueCache';
import { type ViewState, wrapAsViewState } from '#/data/viewState';
import { messageFromProtoJson, messageToProtoJson } from '#/proto/fieldNumberJson';
import {
  type DeactivateResponse,
  type LoginResponse,
  LoginResponseSchema,
  type LogoutResponse,
} from '#/proto/gen/peltra/auth_pb';
import { getService } from '#/services/locator';
import { Notifier } from '#/services/notifier';
import type { AppSession } from '#/services/session';
import { UserProfileStore } from '#/services/userProfileStore';
import { UserStateService } from '#/services/userState';
import { tellOtherTabs } from './otherTabs';
import { sendDeactivation, wasDeactivationTried } from './sendDeactivation';
import { markSignedIn } from './signInMark';

const logoutTimeoutMs = 3000;

/** The session. It is stored and survives a restart. */
export class StoredAppSession implements AppSession {
  token = '';
  loginResponse: LoginResponse | undefined;
  readonly loginNotifier = new Notifier();
  readonly logoutNotifier = new Notifier();
  deactivation: Promise<unknown> | undefined;
  isLoggingOut = false;
  isUserBusy = () => false;

  private readonly logoutSteps: ((isExpired: boolean) => Promise<unknown>)[] = [];
  /** A login waits until the last session has ended. */
  private readonly lock = new Lock();

  beforeLogout(step: (isExpired: boolean) => Promise<unknown>): void {
    this.logoutSteps.push(step);
  }

  async setSession(
    token: string,
    loginResponse: LoginResponse | undefined,
    { persist }: { persist: boolean },
  ): Promise<void> {
    const profile = loginResponse?.profile;
    if (!profile) {
      this.setToken(token);
      void this.callLogout();
      await this.clearSession(token);
      return;
    }

    // The last user may not have logged out: remove their data first.
    if (this.token) await this.clearSession();
    await this.lock.run(async () => {
      this.setToken(token);
      this.loginResponse = loginResponse;
      await getService(UserProfileStore).setCurrentUserProfile(profile);
      await userKeyValueCache.openKeyValueBox(profile.id);
      await getService(UserStateService).loadUserStateForUser(profile.id);
      this.loginNotifier.fire();
      if (persist) {
        const loginResponseJson = messageToProtoJson(LoginResponseSchema, loginResponse);
        await Object.assign(getAuthConfig(), { token, loginResponseJson }).save();
        tellOtherTabs(token);
      }
    });
  }

  /** Restores the session at the start. Ends it if the stored data is invalid, so that the user can log in again. */
  async restoreStoredSession(): Promise<void> {
    const { token, loginResponseJson } = getAuthConfig();
    if (!token) return;
    const loginResponse = messageFromProtoJson(LoginResponseSchema, loginResponseJson);
    // The profile is stored separately and may be newer than the login response.
    const profile = getService(UserProfileStore).getCurrentUserProfile();
    if (loginResponse && profile?.id === loginResponse.profile?.id) loginResponse.profile = profile;
    try {
      await this.setSession(token, loginResponse, { persist: false });
    } catch (error) {
      // Keep the stored session: the next start may succeed.
      console.error('session not restored', error);
      this.forget();
    }
  }

  async logoutSession(): Promise<ViewState<LogoutResponse>> {
    this.isLoggingOut = true;
    try {
      const answer = this.callLogout();
      this.logoutNotifier.fire();
      await this.clearSession();
      return answer;
    } finally {
      this.isLoggingOut = false;
    }
  }

  deactivateAccount(
    challengeToken: string,
    verifyCode: string,
  ): Promise<ViewState<DeactivateResponse>> {
    const answer = this.endAccount(challengeToken, verifyCode);
    this.deactivation = answer;
    return answer;
  }

  private async endAccount(
    challengeToken: string,
    verifyCode: string,
  ): Promise<ViewState<DeactivateResponse>> {
    const { token } = this;
    // Load the code that clears the phone first. Without it, don't delete the account.
    const preparation = this.prepareErasure();
    const ending = preparation.then(() => sendDeactivation({ challengeToken, verifyCode }));
    const answer = await wrapAsViewState(ending);
    if (answer.state === 'success') await this.leaveForGood(token, await preparation);
    return answer;
  }

  async endRefusedSession(): Promise<'expired' | 'deactivated'> {
    const { token } = this;
    const eraseTraces = (await wasDeactivationTried())
      ? await this.prepareErasure().catch((error) => console.debug('traces stay:', error))
      : undefined;
    if (eraseTraces) await this.leaveForGood(token, eraseTraces);
    else await this.endSession(token, () => userKeyValueCache.closeKeyValueBox(), true);
    return eraseTraces ? 'deactivated' : 'expired';
  }

  private async prepareErasure(): Promise<() => Promise<void>> {
    const userId = this.loginResponse?.profile?.id ?? '';
    const { prepareErasure } = await import('./eraseTraces');
    return prepareErasure(userId);
  }

  private async leaveForGood(token: string, eraseTraces: () => Promise<void>): Promise<void> {
    if (token !== this.token) return;
    this.logoutNotifier.fire();
    await this.endSession(token, async () => {
      await eraseTraces();
      await userKeyValueCache.deleteKeyValueBox();
    });
  }

  async clearSession(token = this.token): Promise<void> {
    // Keep the user's stored data for their next login.
    await this.endSession(token, () => userKeyValueCache.closeKeyValueBox());
  }

  private async endSession(
    token: string,
    leaveBox: () => Promise<void>,
    isExpired = false,
  ): Promise<void> {
    await this.lock.run(async () => {
      if (token !== this.token) return;
      const results = await Promise.allSettled(this.logoutSteps.map((step) => step(isExpired)));
      for (const result of results) {
        if (result.status === 'rejected') console.debug('log-out step failed:', result.reason);
      }

      this.forget();
      // Remove the stored token first: if the app is killed now, the next start must not restore the session.
      if (await this.removeStored(token)) {
        tellOtherTabs('', isExpired);
        await getClubConfig().reset();
        await getService(UserProfileStore).clearCurrentUserProfile();
        await userKeyValueCache.removeKeyValue('im_login_info');
      }
      await leaveBox();
    });
  }

  /**
   * Returns false if another tab has logged in meanwhile. The stores then belong to the new session, and this tab will
   * follow it.
   */
  private removeStored(token: string): Promise<boolean> {
    return getAuthConfig().resetIf((stored) => stored.token === '' || stored.token === token);
  }

  private forget(): void {
    this.setToken('');
    this.loginResponse = undefined;
    getService(UserStateService).reset();
  }

  private setToken(token: string): void {
    this.token = token;
    requestContext.setApiToken(token);
    markSignedIn(token !== '');
  }

  /** Sends the current token even if the session ends right afterwards. Short timeout, since the user waits. */
  private callLogout(): Promise<ViewState<LogoutResponse>> {
    return wrapAsViewState(authClient().callLogout({}, { timeoutMs: logoutTimeoutMs }));
  }
}
