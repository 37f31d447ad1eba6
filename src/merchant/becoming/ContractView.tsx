import { useEffect, useEffectEvent, useRef } from 'react';
import { openInteractionWebPage } from '#/feed/routes';
import { navigation } from '#/navigation/navigator';
import { useBackGuard, usePageVisibility } from '#/navigation/pageHooks';
import { MerchantStatus } from '#/proto/gen/peltra/person_pb';
import { AppShellService } from '#/services/appShell';
import { getService } from '#/services/locator';
import { PillButton } from '#/widgets/controls/PillButton';
import { StateView } from '#/widgets/stateViews/StateView';
import { showTextToast } from '#/widgets/toast/toasts';
import { merchantStatusRoute, openMerchantStatus } from '../routes';
import { describeRefusal, isMerchantReviewFailed } from '../shared/reviewedAccount';
import signingUrl from './assets/signing.svg';
import styles from './contract.module.css';
import { leaveOnboarding, openOwnClub, tellMerchantChange } from './leaveOnboarding';
import type { MerchantFormModel } from './MerchantFormModel';

/** Shown after the papers were sent: asks for the signature and for the result of the bank. */
export function ContractView({ model }: { model: MerchantFormModel }) {
  const { signUrl = '' } = model;
  const isVisible = usePageVisibility();
  const hasLeft = useRef(false);
  const follow = useEffectEvent(() => followAccount(model));
  // Back would lead to the page beneath, which still shows the earlier refusal.
  const wasRefused = navigation.getPages().some(({ route }) => route === merchantStatusRoute);
  useBackGuard(leaveOnboarding, wasRefused);

  // Read the account on each return: how the signing page was closed doesn't tell whether the user has signed.
  useEffect(() => {
    if (!isVisible) {
      hasLeft.current = true;
      model.stopReading();
    } else if (hasLeft.current || !signUrl) void follow();
  }, [isVisible, signUrl, model]);

  async function ask() {
    const message = await followAccount(model);
    if (message) showTextToast(message);
  }

  return (
    <div className={styles.contract}>
      <StateView
        picture={signingUrl}
        title={signUrl ? '资料已提交，还差签约' : '资料已提交'}
        message={
          signUrl
            ? '签署收款协议后，银行会审核你的资料，通过后就能提现了。已经签过的话，请稍等审核结果。'
            : '银行正在审核你的资料，通过后就能提现了。'
        }
      />
      {signUrl && (
        <PillButton tone="dark" onClick={() => openMerchantSigningPage(signUrl)}>
          去签约
        </PillButton>
      )}
      <PillButton tone="plain" onClick={ask}>
        查看审核结果
      </PillButton>
    </div>
  );
}

/** Banks forbid frames, and a URL for signing may work only once, so only our own pages open in the app. */
export const canSignInApp = (signUrl: string): boolean =>
  signUrl !== '' && getService(AppShellService).isOwnWebPage(signUrl);

export async function openMerchantSigningPage(signUrl: string): Promise<void> {
  if (!canSignInApp(signUrl)) window.open(signUrl, '_blank', 'noopener,noreferrer');
  else await openInteractionWebPage({ pageUrl: signUrl, showProgress: false });
}

/** Navigates on when the bank has decided. Before that, returns a message for the user. */
async function followAccount(model: MerchantFormModel): Promise<string> {
  const account = await model.readAccount();
  if (!account) return '';
  if (account.state !== 'success') return account.message ?? '';
  const { data } = account;
  if (data.merchantInfo?.status === MerchantStatus.NORMAL) {
    await Promise.all([model.forget(), tellMerchantChange()]);
    await leaveOnboarding();
    // The club's page says this, too.
    if (!(await openOwnClub())) showTextToast('收款账户已开通');
    return '';
  }
  if (!isMerchantReviewFailed(data)) return '还在等待签约或审核';
  const refusal = describeRefusal(data, 'signing');
  await tellMerchantChange();
  if (refusal.isUploadPic) {
    await model.forget();
    await leaveOnboarding();
    void openMerchantStatus(refusal);
  } else {
    model.returnToForm();
    void openMerchantStatus({ reason: refusal.reason });
  }
  return '';
}
