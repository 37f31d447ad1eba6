/*
 * Lists the settings in groups of rows that open routes, show legal pages, switch the environment
 * or log out. Two parts depend on the view model: the entry for offline maps follows a stored
 * flag, and the environment group appears only in developer mode. That mode is reached by tapping
 * the page beside the rows, which the surrounding element counts through bubbling clicks.
 */
import type { MouseEvent } from 'react';
import { getEnvConfig } from '#/data/stores/configDatabase';
import { openRoute } from '#/navigation/openRoute';
import type { PageRouteDef } from '#/navigation/routeDef';
import { AccountService } from '#/services/accountService';
import { AppShellService } from '#/services/appShell';
import { getService } from '#/services/locator';
import { playPermissionSettingRoute } from '#/together/recording/routes';
import { offlineMapManagerRoute } from '#/together/route/routes';
import { showConfirmDialog } from '#/widgets/dialog/confirmDialog';
import { FormRow } from '#/widgets/row/FormRow';
import { FormSection } from '#/widgets/row/FormSection';
import { hideLoadingToast, showLoadingToast, showTextToast } from '#/widgets/toast/toasts';
import { usePageViewModel } from '#/widgets/viewModel/hooks';
import { aboutRoute, accountManageRoute, editProfileRoute, userBlocklistRoute } from '../routes';
import { SettingsFrame } from './SettingsFrame';
import { SettingsViewModel } from './SettingsViewModel';
import styles from './settings.module.css';
import { toggleEnvironment } from './toggleEnvironment';

export default function SettingsPage() {
  const model = usePageViewModel(() => new SettingsViewModel());
  const shell = getService(AppShellService);

  function countTap({ target }: MouseEvent) {
    // A tap on a row often hits a text or an icon inside its button, so the search goes up from
    // the target to the nearest button. Without this check, ordinary use of the rows would count
    // towards developer mode. `instanceof` is needed because an event target need not be an
    // element, and `closest` exists only on elements.
    const isOnRow = target instanceof Element && target.closest('button');
    if (!isOnRow) model.countTap();
  }

  return (
    <SettingsFrame title="设置">
      {/* biome-ignore lint/a11y/noStaticElementInteractions: for the developers, who know it */}
      {/* biome-ignore lint/a11y/useKeyWithClickEvents: as above */}
      <div className={styles.tapArea} onClick={countTap}>
        <FormSection>
          <RouteRow title="个人资料" route={editProfileRoute} />
          <RouteRow title="账号管理" route={accountManageRoute} />
          <RouteRow title="黑名单" route={userBlocklistRoute} />
        </FormSection>
        <FormSection>
          <RouteRow title="运动权限设置" route={playPermissionSettingRoute} />
          {model.showOfflineMapEntry && (
            <RouteRow title="离线地图管理" route={offlineMapManagerRoute} />
          )}
        </FormSection>
        {model.developerMode && (
          <FormSection>
            <FormRow
              title={`切换环境（当前环境: ${getEnvConfig().envName}）`}
              onClick={toggleEnvironment}
            />
          </FormSection>
        )}
        <FormSection>
          <FormRow title="用户协议" onClick={shell.openUserAgreementPage} />
          <FormRow title="隐私政策" onClick={shell.openPrivacyPolicyPage} />
          <RouteRow title="关于我们" route={aboutRoute} />
        </FormSection>
        <FormSection>
          <FormRow title="退出登录" onClick={confirmLogout} />
        </FormSection>
      </div>
    </SettingsFrame>
  );
}

/**
 * For rows whose only effect is to open a page; the route is opened without arguments.
 */
function RouteRow({ title, route }: { title: string; route: PageRouteDef }) {
  return <FormRow title={title} onClick={() => openRoute(route)} />;
}

/**
 * Asks first, then logs out behind a loading toast. A failed log-out rejects this promise and
 * skips the success message.
 */
async function confirmLogout(): Promise<void> {
  const answer = await showConfirmDialog('确定退出登录吗？', {
    message: '退出登录后，会无法及时收到活动消息哦',
  });
  if (answer === 'left') return;
  showLoadingToast({ message: '退出中...' });
  // `finally` removes the loading toast after a failure too; otherwise it would stay on the
  // screen. It also runs before the success toast, so hiding cannot take that one away.
  await getService(AccountService).logoutAndShowLogin().finally(hideLoadingToast);
  showTextToast('退出登录成功');
}
