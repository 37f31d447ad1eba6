import '#/widgets/tokens.css';
import '#/widgets/base.css';
import { createRoot } from 'react-dom/client';
import { rememberTabUser } from '#/app/destination';
import { routerRedirect } from '#/app/redirect';
import { routeTable } from '#/app/routeTable';
import { StoredAppSession } from '#/app/session/appSession';
import { followOtherTabs } from '#/app/session/otherTabs';
import { forgetFailedDeactivation } from '#/app/session/sendDeactivation';
import { createSessionExpiredHandler } from '#/app/session/sessionExpiry';
import { selectApiBaseUrl } from '#/app/settings';
import { clearCachedSplashAds, refreshSplashAds } from '#/app/splash/ads/splashAdCache';
import { awaitStyles } from '#/app/startup/awaitStyles';
import { keepOfflineCopy } from '#/app/startup/offlineCopy';
import { refreshOperationalConfig } from '#/app/startup/refreshOperationalConfig';
import { renewWhenPartIsMissing } from '#/app/startup/renewal';
import { registerAppServices } from '#/app/startup/services';
import { showStartupFailure } from '#/app/startup/startupFailure';
import { applyUserAgent } from '#/app/startup/userAgent';
import { currentLocale } from '#/app/translations';
import { beginChat, endChat } from '#/chat/session/chatLifecycle';
import { requestContext } from '#/data/requestContext';
import { getEnvConfig, openConfigDatabase } from '#/data/stores/configDatabase';
import { appKeyValueCache } from '#/data/stores/keyValueCache';
import { forgetPlainDrafts } from '#/data/stores/PersonalDraft';
import { forgetMerchant } from '#/merchant/shared/forgetMerchant';
import { navigation } from '#/navigation/navigator';
import { PageStack } from '#/navigation/PageStack';
import { loadFirstPage } from '#/navigation/pageLoader';
import { forgetLogs } from '#/platform/files/fileLogger';
import { watchHardwareKeys } from '#/platform/keyboard/hardwareKeys';
import { forgetSeenPictures } from '#/platform/pictureCache/pictureCache';
import { resendKeptAnswers } from '#/questionnaire/shared/resendKeptAnswers';
import { forgetRouteForms } from '#/together/route/shared/forgetRouteForms';
import { forgetUsedRoute } from '#/together/route/shared/routeChoice';
import { ToastLayer } from '#/widgets/toast/ToastLayer';

/** Waits for the styles and the stores only. All network requests run behind the first screen. */
async function main(): Promise<void> {
  await awaitStyles();
  loadFirstPage(routeTable);
  await openConfigDatabase();
  const { envName } = getEnvConfig();
  await appKeyValueCache.openKeyValueBox(`peltra_kvcache_${envName}`);

  const session = new StoredAppSession();
  requestContext.initRequestContext(
    selectApiBaseUrl(envName),
    createSessionExpiredHandler(session),
  );
  requestContext.setApiLocale('zh');
  currentLocale.setValue('zh');
  registerAppServices(session);

  // Features register here for the login and the log-out.
  session.loginNotifier.add(rememberTabUser);
  session.loginNotifier.add(applyUserAgent);
  session.loginNotifier.add(forgetFailedDeactivation);
  session.loginNotifier.add(refreshOperationalConfig);
  session.loginNotifier.add(refreshSplashAds);
  session.loginNotifier.add(beginChat);
  session.loginNotifier.add(resendKeptAnswers);
  session.logoutNotifier.add(forgetPlainDrafts);
  session.logoutNotifier.add(forgetMerchant);
  session.logoutNotifier.add(forgetRouteForms);
  session.beforeLogout(endChat);
  session.beforeLogout(clearCachedSplashAds);
  session.beforeLogout(forgetSeenPictures);
  session.beforeLogout(forgetLogs);
  session.beforeLogout(forgetUsedRoute);

  await session.restoreStoredSession();
  followOtherTabs(session);
  watchHardwareKeys();

  createRoot(document.getElementById('root') as HTMLElement).render(
    <>
      <PageStack />
      <ToastLayer />
    </>,
  );
  await navigation.start({
    routes: routeTable,
    redirect: routerRedirect,
    initialLocation: '/splash',
  });
}

renewWhenPartIsMissing();
main().then(keepOfflineCopy, showStartupFailure);

if (matchMedia('(any-pointer: fine)').matches) {
  import('#/platform/mouse/letMouseDrag').then(
    ({ letMouseDrag }) => letMouseDrag(),
    (error) => console.debug('the mouse only clicks', error),
  );
}
