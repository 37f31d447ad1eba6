/*
 * Describes the route of the search page, which needs a cityCode from the query, and offers the
 * call that opens it. The page's code is imported only when page() is called.
 */
import { openRoute } from '#/navigation/openRoute';
import { requireTexts } from '#/navigation/routeArgs';
import type { PageRouteDef } from '#/navigation/routeDef';

export interface SearchRouteArgs {
  cityCode: string;
}

export const searchRoute: PageRouteDef<SearchRouteArgs> = {
  prefix: '/',
  name: 'search',
  page: () => import('./SearchPage'),
  readArgs: ({ query }) => requireTexts(query, 'cityCode'),
};

export const openSearchPage = (args: SearchRouteArgs) => openRoute(searchRoute, args);
