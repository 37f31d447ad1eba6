/*
 * Shows the app's description, its version with the build number, and a contact address. The
 * address and build number come from the app shell service, the version from the package info.
 * Tapping the contact button leads through a dialog to copying the address.
 */
import { getPackageInfo } from '#/platform/device/packageInfo';
import { AppShellService } from '#/services/appShell';
import { getService } from '#/services/locator';
import { Page } from '#/widgets/controls/Page';
import { showConfirmDialog } from '#/widgets/dialog/confirmDialog';
import { copyText } from '#/widgets/toast/copyText';
import styles from './about.module.css';

export default function AboutPage() {
  const { buildNumber, contactEmail } = getService(AppShellService);
  return (
    <Page title="关于我们" className={styles.page}>
      <img className={styles.icon} src="/app_icon.svg" width={72} height={72} alt="" />
      <p className={styles.slogan}>Peltra，一起更好玩</p>
      <p className={styles.version}>
        version {getPackageInfo().version}({buildNumber})
      </p>
      <p className={styles.description}>
        Peltra是一种年轻人结伴的新方式。徒步、骑行、露营、桨板，想玩什么，就在这里找到同路的人和靠谱的俱乐部；第一次来的人有人带，走过的路有人记得。周末不必等谁有空，出发就好。
      </p>
      <button
        type="button"
        className={styles.contact}
        onClick={() => showContactUsDialog(contactEmail)}
      >
        联系我们 <span className={styles.email}>{contactEmail}</span>
      </button>
    </Page>
  );
}

async function showContactUsDialog(email: string): Promise<void> {
  const answer = await showConfirmDialog('', {
    message: '发送邮件联系我们吧～',
    confirmText: '复制邮箱',
  });
  // Only the confirming answer copies. The address goes to the clipboard, and no mail program is
  // opened from here, although the dialog's text invites the user to write.
  if (answer === 'right') await copyText(email);
}
