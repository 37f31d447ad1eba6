/*
 * Asks the user to accept the agreements. The dialog ends either in `agreeToPrivacy`, which stores
 * the consent and restarts the navigation at "/", or in `closeApp`. The links in the text open the
 * agreements without answering the dialog.
 */
import { useEffect } from 'react';
import { appKeyValueCache } from '#/data/stores/keyValueCache';
import { webPageRoute } from '#/feed/routes';
import { navigation } from '#/navigation/navigator';
import { prefetchPages } from '#/navigation/pageLoader';
import { ConfirmDialogView } from '#/widgets/dialog/ConfirmDialogView';
import { showTextToast } from '#/widgets/toast/toasts';
import { openPrivacyPolicy, openUserAgreement } from '../login/agreements';
import { loginRoute } from '../routes';
import { SplashPicture } from './SplashPicture';
import styles from './splash.module.css';

export default function PrivacyConsentPage() {
  // Runs once after the first render, so that the log-in page and the web page for the agreements
  // can load while the user reads.
  useEffect(() => prefetchPages(loginRoute, webPageRoute), []);

  return (
    <div className={styles.consent}>
      <SplashPicture />
      <ConfirmDialogView
        title="温馨提示"
        message=""
        confirmText="同意"
        cancelText="不同意"
        maxHeight={391}
        content={<PrivacyConsentText />}
        onConfirm={agreeToPrivacy}
        onCancel={closeApp}
      />
    </div>
  );
}

/**
 * Passed to the dialog as `content` instead of `message`, since the text contains buttons. Its
 * line breaks are part of the strings.
 */
function PrivacyConsentText() {
  return (
    <div className={styles.text}>
      {'亲爱的用户，感谢你信任并使用Peltra！\n\n我们依据相关法律法规要求修订了'}
      <button
        type="button"
        className={styles.link}
        onClick={() => openUserAgreement('Peltra用户协议')}
      >
        《用户协议》
      </button>
      和
      <button type="button" className={styles.link} onClick={openPrivacyPolicy}>
        《用户隐私政策》
      </button>
      {`，请你在点击同意前仔细阅读并充分理解相关条款，尤其是以颜色或加粗进行标识的重要条款。为便于你理解，特向你说明如下。
1.为向你提供相关基本业务功能，我们会处理你必要的个人信息
2.为了向你提供更契合你需求的页面展示，活动及/或服务（比如展示所在位置附近的活动等），你需要授权我们获取你的位置权限，你有权拒绝或撤回授权
3.我们会采取业界先进的安全措施保护你的信息安全
4.未经你同意，我们不会从第三方获取、共享或向其提供你的信息
5.你可以查询、更正、删除你的个人信息或注销你的账号。

如你对以上协议有任何疑问，那你可以通过以上协议中披露的联系方式与我们取得联系。如你同意以上协议内容，请点击“同意”并开始使用我们的产品和服务！`}
    </div>
  );
}

async function agreeToPrivacy() {
  // Awaited before the navigation: if the write fails, the user stays on this page.
  await appKeyValueCache.putKeyValue('has_agree_privacy', true);
  await navigation.popAllAndGo('/');
}

/** Browsers close only windows that a script has opened. Otherwise the toast asks the user to close the page. */
function closeApp() {
  window.close();
  // `window.close()` doesn't report whether it worked, so the toast is requested in both cases.
  showTextToast('同意后才能使用Peltra，你也可以直接关闭页面');
}
