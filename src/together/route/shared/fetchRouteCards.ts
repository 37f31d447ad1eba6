/*
 * Turns the backend's route messages into the plain items that route cards show. `fetchRouteCards`
 * loads a page, drops routes of at most 2 metres, asks a second service which of the rest were
 * used recently, and joins both answers by route id. `toRouteCardItem` is exported so that a
 * single reloaded route can be converted in the same way.
 */
import { routeClient, togetherClient } from '#/data/clients';
import { wrapAsViewState } from '#/data/viewState';
import { toWgs84Message } from '#/platform/location/datum';
import { type Coordinates, coordinateFromLatLngMessage } from '#/platform/location/geoPoint';
import { type Route, ViewType } from '#/proto/gen/route_pb';
import { showLoadFailure } from '#/widgets/toast/toasts';
import type { FetchedPage } from '#/widgets/viewModel/CursorPagedViewModel';
import type { RouteCardItem } from './RouteCardItem';

export interface RouteQuery {
  /** In GCJ-02. The nearest routes come first. */
  near?: Coordinates | undefined;
  categoryId?: string | undefined;
  keyword?: string;
  cursor?: string;
  limit: number;
}

/** Such short routes were recorded by accident. */
const isTooShort = ({ totalMileageMeter }: Route) => totalMileageMeter <= 2;

/** Loads a page of routes, and marks those that the user has used recently. */
export async function fetchRouteCards(query: RouteQuery): Promise<FetchedPage<RouteCardItem>> {
  const { near, categoryId = '', keyword = '', cursor = '', limit } = query;
  const { routes, nextCursor } = await routeClient().callListRoutes({
    pagination: { cursor, limit },
    currentLocationWgs84: near && toWgs84Message(near),
    categoryId,
    keyword,
    viewType: ViewType.TOGETHER,
  });
  // Filtering comes after paging, so a page can hold fewer items than `limit`: 20 routes with 3
  // short ones give 17. `nextCursor` still belongs to the backend's full page.
  const listed = routes.filter((route) => !isTooShort(route));
  const usedIds = await fetchRecentlyUsed(listed.map(({ id }) => id));
  return {
    items: listed.map((route) => toRouteCardItem(route, usedIds.has(route.id))),
    nextCursor,
  };
}

/**
 * A failure costs only the marks: it shows a toast and returns an empty set, so the routes still
 * appear. An empty list needs no request.
 */
async function fetchRecentlyUsed(routeIds: string[]): Promise<ReadonlySet<string>> {
  if (routeIds.length === 0) return new Set();
  const { data } = await wrapAsViewState(togetherClient().callBatchGetRouteSummary({ routeIds }));
  if (!data) showLoadFailure();
  const used = data?.summaries.filter(({ isRecentlyUsed }) => isRecentlyUsed) ?? [];
  return new Set(used.map(({ routeId }) => routeId));
}

export function toRouteCardItem(route: Route, isRecentlyUsed: boolean): RouteCardItem {
  const place = route.poi?.locationGcj02;
  return {
    id: route.id,
    coverUrl: route.cover?.url ?? '',
    title: route.title,
    lengthMetres: route.totalMileageMeter,
    start: place && coordinateFromLatLngMessage(place),
    isRecentlyUsed,
    totalSeconds: Number(route.totalTime?.seconds ?? 0),
    avatarUrls: route.interestedUserAvatarUrls,
    userCount: route.interestedUserCount,
    difficulty: route.difficulty,
    climbMetres: route.totalClimbMeter,
    maintainerCount: route.contributorUserCount,
    categories: route.categories,
  };
}
