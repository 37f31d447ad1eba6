import { interactionWebPageRoute } from '#/feed/routes';
import { parseLocation } from '#/navigation/location';
import { navigation } from '#/navigation/navigator';
import type { AnyRouteDef } from '#/navigation/routeDef';
import { completeProfileRoute } from '#/profile/routes';
import { getService } from '#/services/locator';
import { UserProfileStore } from '#/services/userProfileStore';
import { mainRoute } from './routes';
import { routeTable } from './routeTable';

const key = 'destination';
const ownerKey = 'destination_owner';

/**
 * These pages can't be a destination. The last one shows web pages, and a link must not open one as if the app had
 * chosen it.
 */
const excludedRoutes: readonly AnyRouteDef[] = [
  mainRoute,
  completeProfileRoute,
  interactionWebPageRoute,
];

/**
 * Stores the location that the user wanted before the log-in, for this tab and also after a reload. Call it for each
 * page of the stack from the lowest up: the topmost page that can open by itself is kept. With `ownerId`, only that user
 * continues there: the next one must not see whose chat was open.
 */
export function rememberDestination(location: string, ownerId = ''): void {
  if (!canOpenByAddress(location)) return;
  findTabStorage()?.setItem(key, location);
  findTabStorage()?.setItem(ownerKey, ownerId);
}

/** Opens the stored location above the main page, once. */
export function openDestination(): void {
  const location = findTabStorage()?.getItem(key);
  if (!location) return;
  const ownerId = findTabStorage()?.getItem(ownerKey);
  findTabStorage()?.removeItem(key);
  findTabStorage()?.removeItem(ownerKey);
  if (ownerId && ownerId !== getService(UserProfileStore).getCurrentUserProfile()?.id) return;
  void navigation.pushLocation(location);
}

/** Undefined in browsers that block storage. */
function findTabStorage(): Storage | undefined {
  try {
    return sessionStorage;
  } catch {
    return undefined;
  }
}

/** True for pages that open above the main page and need no data from another page. */
function canOpenByAddress(location: string): boolean {
  const { path, query } = parseLocation(location);
  const route = routeTable.find(({ prefix, name }) => parseLocation(prefix + name).path === path);
  if (route?.prefix !== '/' || excludedRoutes.includes(route)) return false;
  try {
    const args = route.readArgs?.({ location, query, extra: undefined });
    return !route.needsOpener?.(args);
  } catch {
    return false;
  }
}
