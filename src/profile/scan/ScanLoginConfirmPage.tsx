/*
 * Asks the user to confirm a log-in that was started by scanning a code. The scanned text arrives
 * as the `token` argument. Confirming sends it to the backend, and a success closes the page and
 * shows a toast, while cancelling closes the page without a request.
 */
import { authClient } from '#/data/clients';
import { onceOnlyTimeoutMs } from '#/data/postRpc';
import { type ViewState, wrapAsViewState } from '#/data/viewState';
import { navigation } from '#/navigation/navigator';
import { PageTitle } from '#/navigation/PageTitle';
import { rememberPlace } from '#/navigation/place';
import type { PageProps } from '#/navigation/routeDef';
import type { ConfirmQRLoginResponse } from '#/proto/gen/peltra/auth_pb';
import loginLogoUrl from '#/widgets/assets/login_logo.svg';
import { PageAppBar } from '#/widgets/controls/PageAppBar';
import { PillButton } from '#/widgets/controls/PillButton';
import { awaitViewStateWithToast } from '#/widgets/toast/awaitViewStateWithToast';
import { buildSuccessToastOptions } from '#/widgets/toast/successToast';
import { showToastWithOptions } from '#/widgets/toast/toasts';
import type { ScanLoginConfirmArgs } from '../routes';
import styles from './scan.module.css';

export default function ScanLoginConfirmPage({ args }: PageProps<ScanLoginConfirmArgs>) {
  function confirm() {
    // Taken before the request starts, because the user may move on while it runs. If the success
    // arrives later, `isHere()` keeps `leave` from popping pages that have nothing to do with this
    // log-in. The toast appears in both cases.
    const isHere = rememberPlace();
    return awaitViewStateWithToast(confirmQrLogin(args.token), () => {
      if (isHere()) leave();
      showToastWithOptions(buildSuccessToastOptions('登录成功', '去管理你的活动吧~'));
    });
  }

  return (
    <div className={styles.confirmPage}>
      <header className={styles.confirmHeader}>
        <PageAppBar />
        <img src={loginLogoUrl} width={241} height={306} alt="" />
        <PageTitle>即将登录Peltra账号</PageTitle>
        <p>请确认是否为本人操作</p>
      </header>
      <main className={styles.confirmButtons}>
        <PillButton onClick={confirm}>确认登录</PillButton>
        <PillButton tone="plain" onClick={leave}>
          取消登录
        </PillButton>
      </main>
    </div>
  );
}

function confirmQrLogin(peltraUrl: string): Promise<ViewState<ConfirmQRLoginResponse>> {
  const options = { timeoutMs: onceOnlyTimeoutMs };
  return wrapAsViewState(authClient().callConfirmQRLogin({ peltraUrl }, options));
}

/** Closes this page and the scanner. */
function leave(): void {
  // The count of two relies on this page lying directly above the scanner. Opened from anywhere
  // else, it would also close the page beneath.
  navigation.popPagesWithResult(undefined, 2);
}
