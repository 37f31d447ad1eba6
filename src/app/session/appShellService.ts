/*
 * Implements the app shell service on top of the build settings. Addresses and hosts are computed
 * at each access, while the plain values at the end are read once, when the module loads.
 */
import { openPrivacyPolicy, openUserAgreement } from '#/app/login/agreements';
import { selectChatHost, selectLiveUrl, settings } from '#/app/settings';
import { getEnvConfig } from '#/data/stores/configDatabase';
import { openWebPage } from '#/feed/routes';
import type { AppShellService } from '#/services/appShell';

export const appShellService: AppShellService = {
  async openWebPage(title, url) {
    await openWebPage({ title, url });
  },
  openUserAgreementPage: () => openUserAgreement(),
  openPrivacyPolicyPage: openPrivacyPolicy,
  isOwnWebPage(url) {
    const { trustedWebUrl, webBaseUrl } = settings;
    // Compares whole origins, so another port or scheme doesn't match. Unset addresses are
    // skipped, since `new URL('')` throws. A relative `url` throws as well.
    return [location.origin, trustedWebUrl, webBaseUrl].some(
      (own) => own && new URL(own).origin === new URL(url).origin,
    );
  },
  addressOf: (path) => new URL(path, settings.webBaseUrl || location.origin).href,
  get trustedWebOrigin() {
    return new URL(settings.trustedWebUrl || location.origin).origin;
  },
  get chatHost() {
    return selectChatHost(getEnvConfig().envName);
  },
  get liveUrl() {
    return selectLiveUrl(getEnvConfig().envName);
  },
  buildNumber: settings.buildNumber,
  contactEmail: settings.contactEmail,
  saleFreeUserId: settings.saleFreeUserId,
};
