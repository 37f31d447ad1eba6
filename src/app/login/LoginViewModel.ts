import { authClient } from '#/data/clients';
import { AppException } from '#/data/errors';
import { describeRpcError } from '#/data/viewState';
import { navigation } from '#/navigation/navigator';
import { SmsVerificationType } from '#/proto/gen/peltra/auth_pb';
import type { UserBaseProfile } from '#/proto/gen/peltra/person_pb';
import { getService } from '#/services/locator';
import { isProfileComplete } from '#/services/profileCompletion';
import { AppSession } from '#/services/session';
import { hideLoadingToast, showLoadingToast, showTextToast } from '#/widgets/toast/toasts';
import { BaseViewModel } from '#/widgets/viewModel/BaseViewModel';
import { openCellphoneEntry, openSmsVerify } from '../routes';
import { forgetSentCode, keepSentCode, readSentCode, type SentCode } from './sentCode';

/** Belongs to the log-in page and spans the pages that it opens, so that one login runs at a time. */
export class LoginViewModel extends BaseViewModel {
  isAgreementAccepted = false;
  private isLoggingIn = false;

  readonly setAgreementAccepted = (isAccepted: boolean): void => {
    this.isAgreementAccepted = isAccepted;
    this.notify();
  };

  readonly openPhoneLogin = async (): Promise<void> => {
    if (!this.isAgreementAccepted) {
      showTextToast('请阅读并勾选用户协议');
      return;
    }
    await openCellphoneEntry({
      description: '输入手机号，开启Peltra新姿势！未注册手机，将自动进行注册。',
      hint: '手机号登录/注册',
      onNumberEntered: (cellphone) => this.openCodePage(cellphone),
    });
  };

  /** Goes on where the phone has dropped the code page. */
  override async onStart(): Promise<void> {
    const sent = await readSentCode();
    if (!sent || this.isDisposed) return;
    this.setAgreementAccepted(true);
    await this.openCodePage(sent.cellphone, sent);
  }

  private async openCodePage(cellphone: string, sent?: SentCode): Promise<void> {
    let sentAt = sent?.sentAt ?? new Date();
    await openSmsVerify({
      cellphone,
      countryCode: '+86',
      type: SmsVerificationType.REGISTER_LOGIN,
      sent,
      onCodeSent: (challengeToken) => {
        sentAt = new Date();
        void keepSentCode({ cellphone, challengeToken, sentAt });
      },
      onCodeEntered: async (challengeToken, verifyCode) => {
        // A code serves once: an app that is closed during the log-in must not come back to it.
        await forgetSentCode();
        await this.submitSmsLogin(challengeToken, verifyCode);
        const isRefused = getService(AppSession).token === '';
        if (!isRefused) return undefined;
        await keepSentCode({ cellphone, challengeToken, sentAt });
        return 'refused';
      },
    });
    await forgetSentCode();
  }

  readonly submitSmsLogin = async (challengeToken: string, verifyCode: string): Promise<void> => {
    if (this.isLoggingIn) return;
    this.isLoggingIn = true;
    showLoadingToast({ message: '登录中...' });
    try {
      const profile = await loginWithSmsCode(challengeToken, verifyCode);
      hideLoadingToast();
      await navigation.popAllAndGo(isProfileComplete(profile) ? '/' : '/complete_profile');
    } catch (error) {
      hideLoadingToast();
      showTextToast(describeRpcError(error));
    } finally {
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
  await session.setSession(response.sessionId, response, { persist: true });
  const profile = session.loginResponse?.profile;
  if (!profile) throw new AppException('登录失败，请重试');
  return profile;
}
