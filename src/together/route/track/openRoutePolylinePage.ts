import { openRoute } from '#/navigation/openRoute';
import type { GeoPoint } from '#/platform/location/geoPoint';
import { showTextToast } from '#/widgets/toast/toasts';
import { routePolylineRoute } from '../routes';

/** Shows the route's own track, or that of a walk on it, on a map of its own. */
export function openRoutePolylinePage(
  track: readonly GeoPoint[],
  names: { routeId: string; activityId?: string | undefined },
): void {
  if (track.length === 0) showTextToast('没有数据');
  else void openRoute(routePolylineRoute, names, track);
}
