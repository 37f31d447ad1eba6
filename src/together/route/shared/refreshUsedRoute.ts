import { fetchRouteFinds } from './fetchRouteOnMap';
import { usedRoute } from './routeChoice';

/**
 * Asks anew for what there is to see along the used route: people add to it, and it may have been taken up
 * without a network. What doesn't come stays as it was.
 */
export async function refreshUsedRoute(): Promise<void> {
  const routeId = usedRoute.getValue()?.id;
  if (routeId === undefined) return;
  const { points, intelligence } = await fetchRouteFinds(routeId);
  const route = usedRoute.getValue();
  if (route?.id !== routeId || !(points || intelligence)) return;
  usedRoute.setValue({
    ...route,
    points: points ?? route.points,
    intelligence: intelligence ?? route.intelligence,
  });
}
