import { AccountService } from '#/services/accountService';
import { getService } from '#/services/locator';
import { askInConfirmDialog, showConfirmDialog } from '#/widgets/dialog/confirmDialog';
import { showLoadingWhile } from '#/widgets/toast/toasts';

const title = '登录提醒';

export async function showImLoginFailureAndLogout(code: number, cause: string): Promise<void> {
  await showConfirmDialog(title, {
    message: `登录失败, code: ${code}, cause: ${cause}`,
    cancelText: '',
  });
  await getService(AccountService).logoutAndShowLogin();
}

/** Resolves with true when the user continues on this device. Otherwise logs out first. */
export async function askAboutOtherDevice(): Promise<boolean> {
  const answer = await askInConfirmDialog(title, {
    message:
      '当前账号已在其他设备登录，点击重新登录，将重新登录当前设备；点击退出登录，将返回到登录页面',
    cancelText: '退出登录',
    confirmText: '重新登录',
  });
  if (answer !== 'left') return true;
  await showLoadingWhile('退出登录中...', getService(AccountService).logoutAndShowLogin());
  return false;
}
