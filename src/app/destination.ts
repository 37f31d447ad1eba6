import { interactionWebPageRoute } from '#/feed/routes';
import { parseLocation } from '#/navigation/location';
import { navigation } from '#/navigation/navigator';
import { type AnyRouteDef, buildRouteLocation } from '#/navigation/routeDef';
import { completeProfileRoute } from '#/profile/routes';
import { getService } from '#/services/locator';
import type { MainTab } from '#/services/mainTabs';
import { UserProfileStore } from '#/services/userProfileStore';
import { mainRoute } from './routes';
import { routeTable } from './routeTable';
import { readMainTabArgs } from './tabs/mainTabArgs';

const key = 'after_login';
const userKey = 'tab_user';

/** Where the user continues after the log-in. */
interface Destination {
  /** Only this user continues there: the next one must not see whose chat was open. Empty for a link from outside. */
  ownerId: string;
  /** The tab of the main page. */
  tab?: MainTab;
  /** The page above the main page. */
  location?: string;
}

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
 * Stores the location that the user wanted before the log-in, for this browser tab and also after a reload. Call it for
 * each page of the stack from the lowest up: the topmost page that can open by itself is kept.
 */
export function rememberDestination(location: string, ownerId = findTabUser()): void {
  const kept = readDestination();
  const others = kept?.ownerId === ownerId ? kept : { ownerId };
  const tab = readTab(location);
  if (tab) writeDestination({ ...others, tab });
  else if (canOpenByAddress(location)) writeDestination({ ...others, location });
}

/** Returns the tab in which the current user continues. */
export function findDestinationTab(): MainTab | undefined {
  const destination = readDestination();
  return destination && isForCurrentUser(destination) ? destination.tab : undefined;
}

/** Opens the stored location above the main page, once. */
export function openDestination(): void {
  const destination = readDestination();
  findTabStorage()?.removeItem(key);
  if (!destination?.location || !isForCurrentUser(destination)) return;
  void navigation.pushLocation(destination.location);
}

/** Stores who uses this browser tab. Call it at each log-in, and when the start has restored the session. */
export function rememberTabUser(): void {
  const lastUser = findTabUser();
  const isStarting = navigation.getPages().length === 0;
  // Another user has logged in while this tab was asleep: the start must not restore the pages of the last one.
  if (isStarting && lastUser && lastUser !== readUserId()) history.replaceState(null, '', '/');
  findTabStorage()?.setItem(userKey, readUserId());
}

/** After a reload, the pages are those of the last user, even if another tab has ended the session. */
const findTabUser = (): string => (history.state && findTabStorage()?.getItem(userKey)) || '';

const readUserId = (): string => getService(UserProfileStore).getCurrentUserProfile()?.id ?? '';

const isForCurrentUser = ({ ownerId }: Destination): boolean =>
  !ownerId || ownerId === readUserId();

const readDestination = (): Destination | undefined =>
  JSON.parse(findTabStorage()?.getItem(key) ?? 'null') ?? undefined;

const writeDestination = (destination: Destination): void =>
  findTabStorage()?.setItem(key, JSON.stringify(destination));

/** Undefined if the location isn't that of a tab. */
function readTab(location: string): MainTab | undefined {
  const { path, query } = parseLocation(location);
  const isMain = path === parseLocation(buildRouteLocation(mainRoute)).path;
  return isMain && query.has('tabIndex') ? readMainTabArgs(query).tab : undefined;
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
