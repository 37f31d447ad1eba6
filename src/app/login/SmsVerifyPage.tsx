/*
 * Shows where the code was sent, the boxes to type it in, and a countdown that turns into a resend
 * button. The view model owns the code, the timer and the requests, and this page maps its state
 * to text and passes typed digits back.
 */
import { useEffect } from 'react';
import { homeTab } from '#/feed/routes';
import { prefetchPages } from '#/navigation/pageLoader';
import type { PageProps } from '#/navigation/routeDef';
import { usePageViewModel } from '#/widgets/viewModel/hooks';
import { mainRoute, type SmsVerifyArgs } from '../routes';
import { AuthPage } from './AuthPage';
import { formatCellphoneForDisplay } from './cellphone';
import styles from './login.module.css';
import { SmsCodeBoxes } from './SmsCodeBoxes';
import { SmsVerifyViewModel } from './SmsVerifyViewModel';

/**
 * `hasSent` is checked first, since an earlier code stays valid while another one is requested.
 * The text about sending therefore appears only until a first code was sent.
 */
function describeSending({ hasSent, isSending }: SmsVerifyViewModel): string {
  if (hasSent) return '验证码已通过短信发送至：';
  return isSending ? '正在发送验证码至：' : '验证码还没有发出去';
}

export default function SmsVerifyPage({ args }: PageProps<SmsVerifyArgs>) {
  const model = usePageViewModel(() => new SmsVerifyViewModel(args));
  // Load the next pages while the user waits for the message.
  useEffect(() => prefetchPages(mainRoute, homeTab), []);
  // The resend button replaces the countdown at 0 and is disabled while a request runs.
  return (
    <AuthPage title="输入验证码">
      <p className={styles.description} role="status">
        {describeSending(model)}
      </p>
      <p className={styles.sentTo}>{formatCellphoneForDisplay(args.cellphone, args.countryCode)}</p>
      <SmsCodeBoxes code={model.code} onChange={model.changeCode} />
      {model.secondsLeft > 0 ? (
        <p className={styles.countdown}>
          重新获取 <span className={styles.seconds}>{model.secondsLeft}s</span>
        </p>
      ) : (
        <button
          type="button"
          className={styles.resend}
          disabled={model.isSending}
          onClick={model.sendCode}
        >
          再次发送验证码
        </button>
      )}
    </AuthPage>
  );
}
