import { userKeyValueCache } from '#/data/stores/keyValueCache';
import type { GeoPoint } from '#/platform/location/geoPoint';
import type { ListIntelligenceResponse_Item, Point } from '#/proto/gen/route_pb';
import { ValueNotifier } from '#/services/notifier';

/** A route with everything that maps draw of it. */
export interface RouteOnMap {
  id: string;
  title: string;
  lengthMetres: number;
  /** In GCJ-02. */
  track: readonly GeoPoint[];
  points: readonly Point[];
  intelligence: readonly ListIntelligenceResponse_Item[];
}

/** The route that the user follows. The main map draws it. */
export const usedRoute = new ValueNotifier<RouteOnMap | undefined>(undefined);

/** A key of the user's own box, for `keepUsedRoute`. */
export const usedRouteKey = 'used_route';

/** Call at the log-out. */
export async function forgetUsedRoute(): Promise<void> {
  usedRoute.setValue(undefined);
  await userKeyValueCache.removeKeyValue(usedRouteKey);
}
