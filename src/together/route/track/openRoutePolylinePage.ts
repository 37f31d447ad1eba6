import { openRoute } from '#/navigation/openRoute';
import type { GeoPoint } from '#/platform/location/geoPoint';
import { showTextToast } from '#/widgets/toast/toasts';
import { routePolylineRoute } from '../routes';

/** Shows a track on a map of its own: the route's track, or the track of a workout. */
export function openRoutePolylinePage(
  track: readonly GeoPoint[],
  names: { routeId: string; activityId?: string | undefined },
): void {
  if (track.length === 0) showTextToast('没有数据');
  else void openRoute(routePolylineRoute, names, track);
}
