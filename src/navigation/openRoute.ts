import { navigation } from './navigator';
import { type AnyRouteDef, buildRouteLocation, type RouteQuery } from './routeDef';

/** Opens the route's page above the current one. Resolves with the page's result when it closes. */
export function openRoute<Result = unknown, Query extends RouteQuery<Query> = object>(
  route: AnyRouteDef,
  query?: Query,
  extra?: unknown,
): Promise<Result | undefined> {
  return navigation.pushLocation<Result>(buildRouteLocation(route, query), extra);
}
