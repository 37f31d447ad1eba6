import { peltraClient, routeClient } from '#/data/clients';
import { awaitWithRetryPolicy } from '#/data/retry';
import { userKeyValueCache } from '#/data/stores/keyValueCache';
import { wrapAsViewState } from '#/data/viewState';
import { waitForRest } from '#/navigation/rest';
import type { Team } from '#/proto/gen/team_pb';
import type { TeamRouteChange } from '#/together/live/shared/TogetherLiveSession';
import { keepRouteMaps } from '#/together/location/shared/offlineMaps/keepRouteMaps';
import { fetchRouteFinds, fetchRouteOnMap } from '#/together/route/shared/fetchRouteOnMap';
import { usedRoute } from '#/together/route/shared/routeChoice';
import { showConfirmDialog } from '#/widgets/dialog/confirmDialog';
import { showLoadFailure } from '#/widgets/toast/toasts';
import { currentTeam } from './shared/currentTeam';

/** A key in the user's box. Its value names the team and the last route that was taken over from it. */
const shownRouteKey = 'shown_team_route';

/** Puts the route of the user's team on the map, and tells the user when another member switches it. */
export class TeamRoute {
  private readonly box = userKeyValueCache.box;
  /** The route that is being taken over, as its value under `shownRouteKey`. */
  private coming: string | undefined;
  private told: TeamRouteChange | undefined;
  private isDisposed = false;

  dispose(): void {
    this.isDisposed = true;
    this.coming = undefined;
  }

  /** Takes over each route of the team only once, since the user may have chosen another one afterwards. */
  async show({ id, currentRouteId }: Team): Promise<void> {
    const key = `${id}/${currentRouteId}`;
    // The user may still be answering the question about its maps.
    if (key === this.coming) return;
    this.coming = key;
    const isNewest = () => this.coming === key;
    const shown = await this.box.readKeyValueString(shownRouteKey);
    if (shown !== key && isNewest() && (await takeOver(currentRouteId, isNewest))) {
      await this.box.putKeyValue(shownRouteKey, key);
    }
    if (isNewest()) this.coming = undefined;
  }

  /** False if the user has been told already, or if the map shows that route. */
  isNews(change: TeamRouteChange | undefined): change is TeamRouteChange {
    if (!change?.event.routeId || change === this.told) return false;
    const { teamId, event } = change;
    return teamId === currentTeam.getValue()?.id && event.routeId !== usedRoute.getValue()?.id;
  }

  /** Tells the user who has switched the route. Call `show` afterwards. */
  async tellSwitch(change: TeamRouteChange): Promise<void> {
    this.told = change;
    const [{ data: answer }, { data: profile }] = await Promise.all([
      wrapAsViewState(routeClient().callGetRoute({ id: change.event.routeId })),
      wrapAsViewState(fetchUserProfileV2(change.userId)),
    ]);
    if (this.isDisposed) return;
    // Without this value, `show` takes over the route again, even if it has done so before.
    await this.box.removeKeyValue(shownRouteKey);
    if (!answer?.route || !profile?.base) return;
    const title = `${profile.base.nickname || '队友'}已将共享切换为`;
    await showConfirmDialog(title, { message: `[${answer.route.title}]`, cancelText: '' });
  }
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
  const route = routeId ? await fetchWholeRoute(routeId) : undefined;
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
async function fetchWholeRoute(routeId: string) {
  const [{ data: route }, { points, intelligence }] = await Promise.all([
    wrapAsViewState(fetchRouteOnMap(routeId)),
    fetchRouteFinds(routeId),
  ]);
  if (!route || !points || !intelligence) showLoadFailure();
  if (!route?.track.length) return undefined;
  return { ...route, points: points ?? [], intelligence: intelligence ?? [] };
}
