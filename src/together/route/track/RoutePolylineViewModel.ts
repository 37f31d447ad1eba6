/*
 * Provides the points of one track for a page. A track passed in the arguments is returned without
 * any request. Otherwise the bytes come from a workout when an activityId is given, or else from
 * the route itself, and decodeTrack turns them into points.
 */
import { routeClient, togetherClient } from '#/data/clients';
import type { GeoPoint } from '#/platform/location/geoPoint';
import { PagedListViewModel } from '#/widgets/viewModel/PagedListViewModel';
import type { RoutePolylineArgs } from '../routes';
import { findOfflineRoute } from '../shared/offlineRoutes';
import { decodeTrack } from '../shared/track';

const pageSize = 30;

export class RoutePolylineViewModel extends PagedListViewModel<readonly GeoPoint[]> {
  constructor(private readonly args: RoutePolylineArgs) {
    super();
  }

  protected async load() {
    const { routeId, activityId, track } = this.args;
    if (track) return track;
    return decodeTrack(await (activityId ? fetchWalk(routeId, activityId) : readRoute(routeId)));
  }
}

/**
 * A copy stored offline wins over the server. A failed offline lookup counts as no copy, so the
 * route is then requested.
 */
async function readRoute(id: string): Promise<Uint8Array> {
  const { trackJson } =
    (await findOfflineRoute(id).catch(() => undefined)) ??
    (await routeClient().callGetRoute({ id }));
  return trackJson;
}

/** Searches the list of workouts, since only this call returns their tracks. */
async function fetchWalk(routeId: string, activityId: string): Promise<Uint8Array> {
  // The first request has an empty cursor, and an empty nextCursor ends the search after the last
  // page.
  let cursor = '';
  do {
    const pagination = { cursor, limit: pageSize };
    const page = await togetherClient().callListActivitiesByRoute({ routeId, pagination });
    const walk = page.items.find(({ activity }) => activity?.id === activityId);
    if (walk) return walk.trackJson;
    cursor = page.nextCursor;
  } while (cursor);
  // An activity that is on no page yields zero bytes instead of an error.
  return new Uint8Array();
}
