/*
 * Opens the user agreement and the privacy policy as web pages through the app shell.
 */
import { AppShellService } from '#/services/appShell';
import { getService } from '#/services/locator';

/**
 * Wrap this in a click handler, or the event becomes the title.
 */
export function openUserAgreement(title = '用户协议'): Promise<void> {
  return openAgreement(title, 'agreement');
}

export function openPrivacyPolicy(): Promise<void> {
  return openAgreement('隐私政策', 'privacy');
}

function openAgreement(title: string, name: string): Promise<void> {
  const shell = getService(AppShellService);
  return shell.openWebPage(title, shell.addressOf(`/agreements/${name}.html`));
}
