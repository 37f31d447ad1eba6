import { appKeyValueCache } from '#/data/stores/keyValueCache';
import { parseLocation } from '#/navigation/location';
import { buildRouteLocation } from '#/navigation/routeDef';
import { getService } from '#/services/locator';
import { AppSession } from '#/services/session';
import { rememberDestination } from './destination';
import { loginRoute, mainRoute, privacyConsentRoute } from './routes';

/** Consent is given once and for good, so a yes needs no second look. */
let hasAgreed = false;

const gatePages = [privacyConsentRoute, loginRoute].map((route) => buildRouteLocation(route));

/**
 * The two gates in front of every page: first the consent, then the session. Answers where to go
 * instead, or nothing to stay. What begins with "/unauth" passes both, but a browser remembers the
 * address of a gate's own page: nobody has to pass a gate twice.
 */
export async function routerRedirect(location: string): Promise<string | undefined> {
  const { path } = parseLocation(location);
  const gatePage = await findClosedGate();
  if (gatePages.includes(path) && !gatePage) return buildRouteLocation(mainRoute);
  if (path.startsWith('/unauth')) return undefined;
  if (gatePage) rememberDestination(location);
  return gatePage;
}

async function findClosedGate(): Promise<string | undefined> {
  if (await needsPrivacyConsent()) return buildRouteLocation(privacyConsentRoute);
  return getService(AppSession).token === '' ? buildRouteLocation(loginRoute) : undefined;
}

async function needsPrivacyConsent(): Promise<boolean> {
  hasAgreed ||= (await appKeyValueCache.readKeyValueBool('has_agree_privacy')) === true;
  return !hasAgreed;
}
