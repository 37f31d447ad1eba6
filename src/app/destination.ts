import { interactionWebPageRoute } from '#/feed/routes';
import { parseLocation } from '#/navigation/location';
import { navigation } from '#/navigation/navigator';
import type { AnyRouteDef } from '#/navigation/routeDef';
import { completeProfileRoute } from '#/profile/routes';
import { mainRoute } from './routes';
import { routeTable } from './routeTable';

const key = 'destination';

/** The last one shows web pages: one that a link names must not pass for one that the app has chosen. */
const openedOtherwise: readonly AnyRouteDef[] = [
  mainRoute,
  completeProfileRoute,
  interactionWebPageRoute,
];

/**
 * Where somebody was going when the log-in came in between. This tab keeps it, also through a reload. Told
 * of all pages from the lowest on, it keeps the topmost that can stand alone.
 */
export function rememberDestination(location: string): void {
  if (canOpenByAddress(location)) findTabStorage()?.setItem(key, location);
}

/** Opens it above the main page, once. */
export function openDestination(): void {
  const location = findTabStorage()?.getItem(key);
  if (!location) return;
  findTabStorage()?.removeItem(key);
  void navigation.pushLocation(location);
}

/** Browsers that keep no data for pages refuse it. */
function findTabStorage(): Storage | undefined {
  try {
    return sessionStorage;
  } catch {
    return undefined;
  }
}

/** True for pages that stand above the main page and need nothing that another page hands over. */
function canOpenByAddress(location: string): boolean {
  const { path, query } = parseLocation(location);
  const route = routeTable.find(({ prefix, name }) => parseLocation(prefix + name).path === path);
  if (route?.prefix !== '/' || openedOtherwise.includes(route)) return false;
  try {
    const args = route.readArgs?.({ location, query, extra: undefined });
    return !route.needsOpener?.(args);
  } catch {
    return false;
  }
}
