/*
 * Defines the pages about routes and the functions that open them. A definition names its page,
 * imports it on demand and, if the page takes arguments, builds them in `readArgs`. Ids and flags
 * come from the query and so outlast a reload. Objects that the opener already has come as
 * `extra`, which is lost then, so their types allow undefined and the pages must manage without
 * them.
 */
import { openRoute } from '#/navigation/openRoute';
import { readFlag, readTexts } from '#/navigation/routeArgs';
import type { FullScreenRouteDef, PageRouteDef } from '#/navigation/routeDef';
import type { GeoPoint } from '#/platform/location/geoPoint';
import type { ListIntelligenceResponse_Item, ListMediaResponse } from '#/proto/gen/route_pb';

/**
 * Has no `readArgs`, since the page takes no arguments.
 */
export const offlineMapManagerRoute: PageRouteDef = {
  prefix: '/',
  name: 'offline_map_manager_page',
  // A dynamic import: the code of the page is loaded when this function is called, not together
  // with the definitions.
  page: () => import('./offlineMaps/OfflineMapManagerPage'),
};

export const togetherDebugRoute: PageRouteDef = {
  prefix: '/',
  name: 'together_debug_page',
  page: () => import('./debug/TogetherDebugPage'),
};

export interface RouteDetailArgs {
  routeId: string;
  /** Set this to show the downloaded copy of a route. */
  localRouteId: string;
  /** Starts with the list of routes, to choose another one during a workout. */
  showList: boolean;
}

export const routeDetailRoute: PageRouteDef<RouteDetailArgs> = {
  prefix: '/',
  name: 'route_detail_page',
  page: () => import('./detail/RouteDetailPage'),
  readArgs: ({ query }) => ({
    ...readTexts(query, 'routeId', 'localRouteId'),
    showList: readFlag(query, 'showList'),
  }),
};

/**
 * Partial, so a caller names only what it needs, for example just `localRouteId` for a downloaded
 * copy.
 */
export const openRouteDetail = (args: Partial<RouteDetailArgs>) =>
  openRoute(routeDetailRoute, args);

export interface RoutePolylineArgs {
  routeId: string;
  /** Set for the track of a recorded workout. Empty for the route's own track. */
  activityId: string;
  /** Undefined after a restart of the app. */
  track: readonly GeoPoint[] | undefined;
}

/** Open it with `openRoutePolylinePage`, which checks whether there is a track. */
export const routePolylineRoute: PageRouteDef<RoutePolylineArgs> = {
  prefix: '/',
  name: 'together_detail_polyline_page',
  page: () => import('./track/RoutePolylinePage'),
  // The cast isn't checked at run time. Whoever opens the page must pass a track or nothing.
  readArgs: ({ query, extra }) => ({
    ...readTexts(query, 'routeId', 'activityId'),
    track: extra as RoutePolylineArgs['track'],
  }),
};

export interface RouteAlbumArgs extends RouteArgs {
  /** Saves the first request. Undefined after a reload. */
  firstPage?: ListMediaResponse | undefined;
}

export const routeAlbumRoute: PageRouteDef<RouteAlbumArgs> = {
  prefix: '/',
  name: 'album_page',
  page: () => import('./album/RouteAlbumPage'),
  // `firstPage` must match what `openRouteAlbum` passes, as the compiler can't compare the two
  // through `extra`.
  readArgs: ({ query, extra }) => ({
    ...readTexts(query, 'routeId'),
    firstPage: extra as ListMediaResponse | undefined,
  }),
};

/**
 * The third argument reaches `readArgs` as `extra`. Without it, the page has to request the first
 * media itself.
 */
export const openRouteAlbum = (routeId: string, firstPage?: ListMediaResponse) =>
  openRoute(routeAlbumRoute, { routeId }, firstPage);

export const offlineRouteRoute: PageRouteDef = {
  prefix: '/',
  name: 'together_offline_route_page',
  page: () => import('./offline/OfflineRoutesPage'),
};

export interface RouteArgs {
  routeId: string;
}

export const maintainRouteRoute: PageRouteDef<RouteArgs> = {
  prefix: '/',
  name: 'maintain_route_page',
  page: () => import('./maintain/MaintainRoutePage'),
  readArgs: ({ query }) => readTexts(query, 'routeId'),
};

export const openMaintainRoute = (routeId: string) => openRoute(maintainRouteRoute, { routeId });

/**
 * A tap beside this sheet doesn't close it, so a stray touch can't interrupt the writing of a
 * report.
 */
export const createIntelligenceRoute: FullScreenRouteDef<RouteArgs> = {
  prefix: '',
  name: '/route_create_intelligence_page',
  translucent: true,
  barrier: 'var(--color-shade-30)',
  closesOnBarrierTap: false,
  motion: 'sheet',
  page: () => import('./reports/CreateIntelligencePage'),
  readArgs: ({ query }) => readTexts(query, 'routeId'),
};

/** Resolves with true when a report was sent. */
export const openCreateIntelligence = (routeId: string) =>
  openRoute<boolean>(createIntelligenceRoute, { routeId });

export interface ReplyIntelligenceArgs extends RouteArgs {
  /**
   * Needed besides `item`: after a reload, the report is found in the list of its route by this
   * id.
   */
  reportId: string;
  /** Saves the first request. Undefined after a reload. */
  item?: ListIntelligenceResponse_Item | undefined;
}

/**
 * Unlike the form for a new report, this sheet doesn't set `closesOnBarrierTap` and leaves it to
 * the default.
 */
export const replyIntelligenceRoute: FullScreenRouteDef<ReplyIntelligenceArgs> = {
  prefix: '',
  name: '/route_reply_intelligence_page',
  translucent: true,
  barrier: 'var(--color-shade-60)',
  motion: 'sheet',
  page: () => import('./reports/ReplyIntelligencePage'),
  readArgs: ({ query, extra }) => ({
    ...readTexts(query, 'routeId', 'reportId'),
    item: extra as ListIntelligenceResponse_Item | undefined,
  }),
};

/**
 * Passes the report twice: its id in the arguments, to find it again after a reload, and the whole
 * item as `extra`, to show it without a request. An item without a report gives an empty id.
 */
export const openReplyIntelligence = (routeId: string, item: ListIntelligenceResponse_Item) =>
  openRoute(replyIntelligenceRoute, { routeId, reportId: item.intelligence?.id ?? '' }, item);

export const routeWeatherRoute: FullScreenRouteDef<RouteArgs> = {
  prefix: '',
  name: '/route_weather_page',
  translucent: true,
  barrier: 'var(--color-shade-60)',
  motion: 'sheet',
  page: () => import('./weather/RouteWeatherPage'),
  readArgs: ({ query }) => readTexts(query, 'routeId'),
};

/**
 * Nothing goes into `extra`, so after a reload the page gets the same arguments as before.
 */
export const openRouteWeather = (routeId: string) => openRoute(routeWeatherRoute, { routeId });
