import { appKeyValueCache } from '#/data/stores/keyValueCache';
import { buildRouteLocation } from '#/navigation/routeDef';
import { getService } from '#/services/locator';
import { AppSession } from '#/services/session';
import { loginRoute, privacyConsentRoute } from './routes';

/** Consent is given once and for good, so a yes needs no second look. */
let hasAgreed = false;

/**
 * The two gates in front of every page: first the consent, then the session. Answers where to go
 * instead, or nothing to stay. What begins with "/unauth" passes both.
 */
export async function routerRedirect(path: string): Promise<string | undefined> {
  if (path.startsWith('/unauth')) return undefined;
  if (await needsPrivacyConsent()) return buildRouteLocation(privacyConsentRoute);
  if (getService(AppSession).token === '') return buildRouteLocation(loginRoute);
  return undefined;
}

export async function needsPrivacyConsent(): Promise<boolean> {
  hasAgreed ||= (await appKeyValueCache.readKeyValueBool('has_agree_privacy')) === true;
  return !hasAgreed;
}
