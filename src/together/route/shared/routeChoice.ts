import { userKeyValueCache } from '#/data/stores/keyValueCache';
import type { GeoPoint } from '#/platform/location/geoPoint';
import type { ListIntelligenceResponse_Item, Point } from '#/proto/gen/route_pb';
import { ValueNotifier } from '#/services/notifier';

/** A route with everything that a map draws of it. */
export interface RouteOnMap {
  id: string;
  title: string;
  lengthMetres: number;
  /** In GCJ-02. */
  track: readonly GeoPoint[];
  points: readonly Point[];
  intelligence: readonly ListIntelligenceResponse_Item[];
}

/** The route that the person uses: the map on the main page draws it and workouts follow it. */
export const usedRoute = new ValueNotifier<RouteOnMap | undefined>(undefined);

/** In the person's own box, for `keepUsedRoute`. */
export const usedRouteKey = 'used_route';

/** For the end of a session. */
export async function forgetUsedRoute(): Promise<void> {
  usedRoute.setValue(undefined);
  await userKeyValueCache.removeKeyValue(usedRouteKey);
}
