import { fetchRouteFinds } from './fetchRouteOnMap';
import { usedRoute } from './routeChoice';

/**
 * Asks anew for what there is to see along the used route: people add to it, and it may have been taken up
 * without a network. What doesn't come stays as it was. Answers whether all has come.
 */
export async function refreshUsedRoute(): Promise<boolean> {
  const routeId = usedRoute.getValue()?.id;
  if (routeId === undefined) return true;
  const { points, intelligence } = await fetchRouteFinds(routeId);
  const route = usedRoute.getValue();
  if (route?.id === routeId && (points || intelligence)) {
    usedRoute.setValue({
      ...route,
      points: points ?? route.points,
      intelligence: intelligence ?? route.intelligence,
    });
  }
  return Boolean(points && intelligence);
}
