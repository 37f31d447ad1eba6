/*
 * Supplies the app shell service from the build settings, the login agreements and the page
 * router.
 */
import { openPrivacyPolicy, openUserAgreement } from '#/app/login/agreements';
import { settings } from '#/app/settings';
import { webPageRoute } from '#/feed/routes';
import { openRoute } from '#/navigation/openRoute';
import type { AppShellService } from '#/services/appShell';

export const appShellService: AppShellService = {
  async openWebPage(title, url) {
    await openRoute(webPageRoute, { title, url });
  },
  openUserAgreementPage: () => openUserAgreement(),
  openPrivacyPolicyPage: openPrivacyPolicy,
  get trustedWebOrigin() {
    return new URL(settings.trustedWebUrl || location.origin).origin;
  },
  buildNumber: settings.buildNumber,
  contactEmail: settings.contactEmail,
};
