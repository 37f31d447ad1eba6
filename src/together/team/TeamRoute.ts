import { peltraClient, routeClient } from '#/data/clients';
import { awaitWithRetryPolicy } from '#/data/retry';
import { userKeyValueCache } from '#/data/stores/keyValueCache';
import { wrapAsViewState } from '#/data/viewState';
import { waitForRest } from '#/navigation/rest';
import { waitForForeground } from '#/platform/foreground';
import { keepRouteMaps } from '#/together/location/shared/offlineMaps/keepRouteMaps';
import { fetchRouteFinds, fetchRouteOnMap } from '#/together/route/shared/fetchRouteOnMap';
import { shownTeamRouteKey, usedRoute } from '#/together/route/shared/routeChoice';
import { showConfirmDialog } from '#/widgets/dialog/confirmDialog';
import { showLoadFailure } from '#/widgets/toast/toasts';
import { keepTrying } from './keepTrying';

/** A route that the team has. */
interface Choice {
  /** Empty if it has none. */
  routeId: string;
  /** The member who has just switched to it. Empty if the backend was asked for the route. */
  switcherId: string;
}

/** Puts the route of a team on the map. If another member has switched it, the user reads that first. */
export class TeamRoute {
  private readonly box = userKeyValueCache.box;
  /** Undefined when the map has caught up. */
  private newest: Choice | undefined;

  constructor(private readonly teamId: string) {}

  dispose(): void {
    this.newest = undefined;
  }

  /** Call whenever the route is heard of, also if it is the same. */
  async follow(routeId: string, switcherId = ''): Promise<void> {
    const { newest } = this;
    // The user may be reading of it, or answering the question about its maps.
    if (newest?.routeId === routeId && (newest.switcherId || !switcherId)) return;
    this.newest = { routeId, switcherId };
    if (!newest) await this.catchUp();
  }

  private async catchUp(): Promise<void> {
    /** The last route of which the user has read. */
    let toldId: string | undefined;
    for (let choice = this.newest; choice; choice = this.newest) {
      const isNewest = () => this.newest === choice;
      const { routeId, switcherId } = choice;
      // Otherwise, `show` skips a route that it has taken over before.
      if (switcherId) await this.box.removeKeyValue(shownTeamRouteKey);
      const isNews = switcherId && routeId !== (toldId ?? usedRoute.getValue()?.id);
      if (isNews && (await tellSwitch(choice, isNewest))) toldId = routeId;
      if (isNewest()) await wrapAsViewState(this.show(routeId, isNewest));
      if (isNewest()) this.newest = undefined;
    }
  }

  /** Takes over each route only once, since the user may have chosen another one afterwards. */
  private async show(routeId: string, isNewest: () => boolean): Promise<void> {
    const key = `${this.teamId}/${routeId}`;
    const shownKey = await this.box.readKeyValueString(shownTeamRouteKey);
    if (shownKey === key || !(await takeOver(routeId, isNewest))) return;
    await this.box.putKeyValue(shownTeamRouteKey, key);
  }
}

/** Resolves with false if the switch is outdated before the user has read of it, or if nothing could be told. */
async function tellSwitch(
  { routeId, switcherId }: Choice,
  isNewest: () => boolean,
): Promise<boolean> {
  const [{ data: answer }, { data: profile }] = await Promise.all([
    wrapAsViewState(keepTrying(() => routeClient().callGetRoute({ id: routeId }), isNewest)),
    wrapAsViewState(fetchUserProfileV2(switcherId)),
  ]);
  // While the phone is in a pocket, the team may switch again.
  await waitForForeground();
  if (!answer?.route || !profile?.base || !isNewest()) return false;
  const title = `${profile.base.nickname || '队友'}已将共享切换为`;
  await showConfirmDialog(title, { message: `[${answer.route.title}]`, cancelText: '' });
  return true;
}

const fetchUserProfileV2 = (id: string) =>
  awaitWithRetryPolicy(() => peltraClient().callGetProfileV2({ id }), {
    strategy: 'numberOfRetries',
    intervalMs: 200,
  });

/**
 * Uses the route of the team, or none, unless the user chooses another one meanwhile. Resolves with false if that has
 * failed or isn't the newest route any more.
 */
async function takeOver(routeId: string, isNewest: () => boolean): Promise<boolean> {
  const before = usedRoute.getValue()?.id;
  if (routeId === (before ?? '')) return true;
  const route = routeId ? await fetchWholeRoute(routeId, isNewest) : undefined;
  if ((routeId && !route) || !isNewest()) return false;
  if (route) {
    // A dialog that opens while the page above closes would close with it.
    await waitForRest();
    await keepRouteMaps(route.track, isNewest);
    if (!isNewest()) return false;
  }
  if (usedRoute.getValue()?.id === before) usedRoute.setValue(route);
  return true;
}

/** Loads a route with its points and reports, if these are available. Undefined without a track. */
async function fetchWholeRoute(routeId: string, isNewest: () => boolean) {
  const [{ data: route }, { points, intelligence }] = await Promise.all([
    wrapAsViewState(keepTrying(() => fetchRouteOnMap(routeId), isNewest)),
    fetchRouteFinds(routeId),
  ]);
  if (isNewest() && !(route && points && intelligence)) showLoadFailure();
  if (!route?.track.length) return undefined;
  return { ...route, points: points ?? [], intelligence: intelligence ?? [] };
}
