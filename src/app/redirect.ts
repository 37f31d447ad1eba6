import { appKeyValueCache } from '#/data/stores/keyValueCache';
import { parseLocation } from '#/navigation/location';
import { buildRouteLocation } from '#/navigation/routeDef';
import { getService } from '#/services/locator';
import { AppSession } from '#/services/session';
import { rememberDestination } from './destination';
import { loginRoute, mainRoute, privacyConsentRoute } from './routes';

/** Users can't withdraw their consent, so a yes is cached. */
let hasAgreed = false;

const gatePages = [privacyConsentRoute, loginRoute].map((route) => buildRouteLocation(route));

/**
 * Runs before each navigation. Checks first the consent and then the session, and returns the page to show instead.
 * Undefined if the location is allowed. Locations under "/unauth" are always allowed, but when the consent or log-in
 * page isn't needed any more, it leads to the main page: browsers remember its address.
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
