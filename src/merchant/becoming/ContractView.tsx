import { useEffect, useEffectEvent, useRef } from 'react';
import { openInteractionWebPage } from '#/feed/routes';
import { usePageVisibility } from '#/navigation/pageHooks';
import { MerchantStatus } from '#/proto/gen/peltra/person_pb';
import { AppShellService } from '#/services/appShell';
import { getService } from '#/services/locator';
import { PillButton } from '#/widgets/controls/PillButton';
import { StateView } from '#/widgets/stateViews/StateView';
import { showTextToast } from '#/widgets/toast/toasts';
import { openMerchantStatus } from '../routes';
import { describeRefusal, isMerchantReviewFailed } from '../shared/reviewedAccount';
import signingUrl from './assets/signing.svg';
import styles from './contract.module.css';
import { leaveOnboarding, openOwnClub, tellMerchantChange } from './leaveOnboarding';
import type { MerchantFormModel } from './MerchantFormModel';

/** The papers are in. What is left is the signature, and the bank's answer. */
export function ContractView({ model }: { model: MerchantFormModel }) {
  const { signUrl = '' } = model;
  const isVisible = usePageVisibility();
  const hasLeft = useRef(false);
  const follow = useEffectEvent(() => followAccount(model));

  // Whichever way the person comes back, it says nothing about a signature.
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

/** Banks let nobody show their pages in a frame, and an address to sign at may work only once. */
export const canSignInApp = (signUrl: string): boolean =>
  signUrl !== '' && getService(AppShellService).isOwnWebPage(signUrl);

export async function openMerchantSigningPage(signUrl: string): Promise<void> {
  if (!canSignInApp(signUrl)) window.open(signUrl, '_blank', 'noopener,noreferrer');
  else await openInteractionWebPage({ pageUrl: signUrl, showProgress: false });
}

/** Leads on as soon as the bank has answered. Until then it resolves with what to tell the person. */
async function followAccount(model: MerchantFormModel): Promise<string> {
  const account = await model.readAccount();
  if (!account) return '';
  if (account.state !== 'success') return account.message ?? '';
  const { data } = account;
  if (data.merchantInfo?.status === MerchantStatus.NORMAL) {
    await Promise.all([model.forget(), tellMerchantChange()]);
    await leaveOnboarding();
    // The club's page says it too.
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
