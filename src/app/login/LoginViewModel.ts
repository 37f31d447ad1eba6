/*
 * Runs the log-in by SMS, from the consent check to the first page after it. The phone number and
 * code pages get a question object whose callback leads back here, so the model outlives the
 * opening of those pages and guards against a second submission. The session receives the server's
 * response, and the profile in it decides where the user goes next.
 */
import { authClient } from '#/data/clients';
import { AppException } from '#/data/errors';
import { appKeyValueCache } from '#/data/stores/keyValueCache';
import { describeRpcError } from '#/data/viewState';
import { navigation } from '#/navigation/navigator';
import { SmsVerificationType } from '#/proto/gen/peltra/auth_pb';
import type { UserBaseProfile } from '#/proto/gen/peltra/person_pb';
import { getService } from '#/services/locator';
import { isProfileComplete } from '#/services/profileCompletion';
import { AppSession } from '#/services/session';
import { hideLoadingToast, showLoadingToast, showTextToast } from '#/widgets/toast/toasts';
import { BaseViewModel } from '#/widgets/viewModel/BaseViewModel';
import { findMainLocation } from '../mainLocation';
import { askForSentCode, askForSmsCode, type CodeQuestion } from './askForSmsCode';
import { SentCodeStore } from './sentCode';

/** Created by the log-in page and shared with the pages that it opens, so that only one login runs at a time. */
export class LoginViewModel extends BaseViewModel {
  isAgreementAccepted = false;
  private isLoggingIn = false;
  private readonly question: CodeQuestion = {
    type: SmsVerificationType.REGISTER_LOGIN,
    store: new SentCodeStore(appKeyValueCache, 'login_code'),
    // `submitSmsLogin` shows its errors itself and doesn't throw them, so the result is read from
    // the session: a token that is still empty means refused. The code page then ends its
    // countdown, and the code goes back into the store.
    onCodeEntered: async (challengeToken, verifyCode) => {
      await this.submitSmsLogin(challengeToken, verifyCode);
      return getService(AppSession).token === '' ? 'refused' : undefined;
    },
  };

  readonly setAgreementAccepted = (isAccepted: boolean): void => {
    this.isAgreementAccepted = isAccepted;
    this.notify();
  };

  readonly openPhoneLogin = async (): Promise<void> => {
    if (!this.isAgreementAccepted) {
      showTextToast('请阅读并勾选用户协议');
      return;
    }
    await askForSmsCode(
      {
        description: '输入手机号，开启Peltra新姿势！未注册手机，将自动进行注册。',
        hint: '手机号登录/注册',
      },
      this.question,
    );
  };

  override async onStart(): Promise<void> {
    // Resumes a log-in whose code was sent before the page was closed or reloaded. The page may be
    // disposed while the store is read.
    const sent = await this.question.store.read();
    if (!sent || this.isDisposed) return;
    // This question's codes are requested through `openPhoneLogin`, which demands consent, so a
    // stored code implies that the box was ticked.
    this.setAgreementAccepted(true);
    await askForSentCode(this.question, sent);
  }

  readonly submitSmsLogin = async (challengeToken: string, verifyCode: string): Promise<void> => {
    if (this.isLoggingIn) return;
    // Set before the first await, so that a second call in the same turn already sees it.
    this.isLoggingIn = true;
    showLoadingToast({ message: '登录中...' });
    try {
      const profile = await loginWithSmsCode(challengeToken, verifyCode);
      // `findMainLocation` runs only for a complete profile; otherwise the user has to fill it in
      // first.
      const location = isProfileComplete(profile) ? await findMainLocation() : '/complete_profile';
      hideLoadingToast();
      await navigation.popAllAndGo(location);
    } catch (error) {
      hideLoadingToast();
      showTextToast(describeRpcError(error));
    } finally {
      // Also runs after a failure, so that the user can try another code.
      this.isLoggingIn = false;
    }
  };
}

async function loginWithSmsCode(
  challengeToken: string,
  verifyCode: string,
): Promise<UserBaseProfile> {
  const response = await authClient().callLogin({
    choice: { case: 'sms', value: { challengeToken, verifyCode } },
  });
  const session = getService(AppSession);
  // Must finish before the next line, which reads the profile back from the session.
  await session.setSession(response.sessionId, response, { persist: true });
  const profile = session.loginResponse?.profile;
  if (!profile) throw new AppException('登录失败，请重试');
  return profile;
}
