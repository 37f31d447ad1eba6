import { fetchRouteFinds } from './fetchRouteOnMap';
import { usedRoute } from './routeChoice';

/**
 * Reloads the points and reports of the used route: people add to them, and the route may have been chosen offline.
 * Keeps the old ones if a request fails, and resolves with false then.
 */
export async function refreshUsedRoute(): Promise<boolean> {
  const routeId = usedRoute.getValue()?.id;
  if (routeId === undefined) return true;
  const { points, intelligence } = await fetchRouteFinds(routeId);
  const route = usedRoute.getValue();
  if (route?.id !== routeId) return true;
  if (points || intelligence) {
    usedRoute.setValue({
      ...route,
      points: points ?? route.points,
      intelligence: intelligence ?? route.intelligence,
    });
  }
  return Boolean(points && intelligence);
}
