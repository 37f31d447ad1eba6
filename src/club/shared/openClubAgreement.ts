import { AppShellService } from '#/services/appShell';
import { getService } from '#/services/locator';

/** The agreement for clubs that take payments or buy the professional edition. */
export function openClubAgreement(): Promise<void> {
  const shell = getService(AppShellService);
  return shell.openWebPage('Peltra俱乐部产品服务协议', shell.addressOf('/protocol'));
}
