import { routeClient } from '#/data/clients';
import { wrapAsViewState } from '#/data/viewState';
import type { RouteOnMap } from './routeChoice';
import { decodeTrack } from './track';

/** Loads the route with its track. `fetchRouteFinds` loads its points and reports. */
export async function fetchRouteOnMap(id: string): Promise<RouteOnMap> {
  const { route, trackJson } = await routeClient().callGetRoute({ id });
  return {
    id,
    title: route?.title ?? '',
    lengthMetres: route?.totalMileageMeter ?? 0,
    track: decodeTrack(trackJson),
    points: [],
    intelligence: [],
  };
}

/** Loads the points and the reports. Each is undefined if its request fails. */
export async function fetchRouteFinds(routeId: string) {
  const [{ data: points }, { data: reports }] = await Promise.all([
    wrapAsViewState(routeClient().callListRoutePoints({ routeId })),
    wrapAsViewState(routeClient().callListIntelligence({ routeId })),
  ]);
  return { points: points?.points, intelligence: reports?.items };
}
