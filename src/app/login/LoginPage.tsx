/*
 * Shows the first log-in screen, where the user ticks a consent box and then chooses to log in by
 * SMS. The box writes its state to a view model, and the button calls a method of the same model
 * that reads it. The button stays enabled without consent, since the model checks it and answers
 * with a toast.
 */
import { useEffect } from 'react';
import { prefetchPages } from '#/navigation/pageLoader';
import loginLogoUrl from '#/widgets/assets/login_logo.svg';
import { Checkbox } from '#/widgets/controls/Checkbox';
import { PillButton } from '#/widgets/controls/PillButton';
import { usePageViewModel } from '#/widgets/viewModel/hooks';
import { cellphoneEntryRoute, smsVerifyRoute } from '../routes';
import { openPrivacyPolicy, openUserAgreement } from './agreements';
import { LoginViewModel } from './LoginViewModel';
import styles from './login.module.css';

export default function LoginPage() {
  const model = usePageViewModel(() => new LoginViewModel());
  // The empty list makes this run on mount and not on later renders. It loads the pages for the
  // phone number and the code before the button needs them.
  useEffect(() => prefetchPages(cellphoneEntryRoute, smsVerifyRoute), []);

  return (
    <main className={styles.loginPage}>
      <header className={styles.loginHeader}>
        <img src={loginLogoUrl} width={241} height={306} alt="Peltra，就好玩" />
      </header>
      <PillButton className={styles.loginButton} onClick={model.openPhoneLogin}>
        短信验证码登录
      </PillButton>
      <div className={styles.agreement}>
        <Checkbox
          name="我已阅读并同意Peltra《用户协议》和《隐私政策》"
          tone="dark"
          size={16}
          checked={model.isAgreementAccepted}
          onChange={model.setAgreementAccepted}
        />
        <p>
          我已阅读并同意Peltra
          <button type="button" className={styles.link} onClick={() => openUserAgreement()}>
            《用户协议》
          </button>
          和
          <button type="button" className={styles.link} onClick={openPrivacyPolicy}>
            《隐私政策》
          </button>
        </p>
      </div>
    </main>
  );
}
