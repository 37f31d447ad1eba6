import { AppShellService } from '#/services/appShell';
import { getService } from '#/services/locator';

/** What clubs agree to who take money or buy the professional edition. */
export function openClubAgreement(): Promise<void> {
  const shell = getService(AppShellService);
  return shell.openWebPage('Peltra俱乐部产品服务协议', shell.addressOf('/protocol'));
}
