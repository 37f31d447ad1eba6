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
/** A key in the same box. Its value names the team and the last route that was taken over from it. */
export const shownTeamRouteKey = 'shown_team_route';

/** Call at the log-out. After an expired session, the same user finds this route again. Else they get their team's. */
export async function forgetUsedRoute(isExpired = false): Promise<void> {
  const { box } = userKeyValueCache;
  const stored = isExpired ? await box.getKeyValue(usedRouteKey) : undefined;
  usedRoute.setValue(undefined);
  if (stored) await box.putKeyValue(usedRouteKey, stored);
  else await box.removeKeyValue(usedRouteKey);
  if (!isExpired) await box.removeKeyValue(shownTeamRouteKey);
}
