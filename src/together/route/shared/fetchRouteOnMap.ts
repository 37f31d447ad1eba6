import { routeClient } from '#/data/clients';
import type { RouteOnMap } from './routeChoice';
import { decodeTrack } from './track';

/** Its line; what there is to see along it comes by calls of its own. */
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
