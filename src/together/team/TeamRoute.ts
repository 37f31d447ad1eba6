import { peltraClient, routeClient } from '#/data/clients';
import { isRefusal } from '#/data/errors';
import { awaitWithRetryPolicy } from '#/data/retry';
import { userKeyValueCache } from '#/data/stores/keyValueCache';
import { wrapAsViewState } from '#/data/viewState';
import { waitForRest } from '#/navigation/rest';
import { waitForForeground } from '#/platform/foreground';
import type { Team } from '#/proto/gen/team_pb';
import type { TeamRouteChange } from '#/together/live/shared/TogetherLiveSession';
import { keepRouteMaps } from '#/together/location/shared/offlineMaps/keepRouteMaps';
import { fetchRouteFinds, fetchRouteOnMap } from '#/together/route/shared/fetchRouteOnMap';
import { shownTeamRouteKey, usedRoute } from '#/together/route/shared/routeChoice';
import { showConfirmDialog } from '#/widgets/dialog/confirmDialog';
import { showLoadFailure } from '#/widgets/toast/toasts';
import { currentTeam } from './shared/currentTeam';

/** Puts the route of the user's team on the map, and tells the user when another member switches it. */
export class TeamRoute {
  private readonly box = userKeyValueCache.box;
  /** The route that is being taken over, as its value under `shownTeamRouteKey`. */
  private coming: string | undefined;
  private isDisposed = false;

  dispose(): void {
    this.isDisposed = true;
    this.coming = undefined;
  }

  /** Takes over each route of the team only once, since the user may have chosen another one afterwards. */
  async show({ id, currentRouteId }: Team): Promise<void> {
    const key = toKey(id, currentRouteId);
    // The user may still be answering the question about its maps.
    if (key === this.coming) return;
    this.coming = key;
    const isNewest = () => this.coming === key;
    const shown = await this.box.readKeyValueString(shownTeamRouteKey);
    if (shown !== key && isNewest() && (await takeOver(currentRouteId, isNewest))) {
      await this.box.putKeyValue(shownTeamRouteKey, key);
    }
    if (isNewest()) this.coming = undefined;
  }

  /** Stops taking over a route that this change replaces. Its retries would delay the news. */
  dropOutdated({ teamId, event }: TeamRouteChange): void {
    const isOwnTeam = teamId === currentTeam.getValue()?.id;
    if (isOwnTeam && this.coming !== toKey(teamId, event.routeId)) this.coming = undefined;
  }

  /**
   * Tells the user who has switched the route. Resolves with false if that is outdated by then, or if nothing could be
   * told. Call `show` afterwards.
   */
  async tellSwitch(change: TeamRouteChange, isNewest: () => boolean): Promise<boolean> {
    const [{ data: answer }, { data: profile }] = await Promise.all([
      wrapAsViewState(
        keepTrying(() => routeClient().callGetRoute({ id: change.event.routeId }), isNewest),
      ),
      wrapAsViewState(fetchUserProfileV2(change.userId)),
    ]);
    // While the phone is in a pocket, the team may switch again.
    await waitForForeground();
    if (this.isDisposed) return false;
    // Without this value, `show` takes over the route again, even if it has done so before.
    await this.box.removeKeyValue(shownTeamRouteKey);
    if (!answer?.route || !profile?.base || !isNewest()) return false;
    const title = `${profile.base.nickname || '队友'}已将共享切换为`;
    await showConfirmDialog(title, { message: `[${answer.route.title}]`, cancelText: '' });
    return true;
  }
}

const toKey = (teamId: string, routeId: string) => `${teamId}/${routeId}`;

/**
 * After a lost answer, nothing else would load the team or its route soon. Resolves with undefined after a refusal, or if
 * the answer is no longer wanted.
 */
export const keepTrying = <Answer>(call: () => Promise<Answer>, isWanted: () => boolean) =>
  awaitWithRetryPolicy(
    () =>
      call().catch((error) => {
        if (isWanted() && !isRefusal(error)) throw error;
      }),
    { strategy: 'timeOut', intervalMs: 2000 },
  );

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
