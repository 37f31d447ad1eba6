import { AppShellService } from '#/services/appShell';
import { getService } from '#/services/locator';
import { settings } from '../settings';

export function openUserAgreement(title = '用户协议'): Promise<void> {
  return openAgreement(title, 'agreement');
}

export function openPrivacyPolicy(): Promise<void> {
  return openAgreement('隐私政策', 'privacy');
}

function openAgreement(title: string, name: string): Promise<void> {
  const url = new URL(`/agreements/${name}.html`, settings.webBaseUrl || location.origin);
  return getService(AppShellService).openWebPage(title, url.href);
}
