import { openRoute } from '#/navigation/openRoute';
import { pageToCome } from '#/navigation/pageToCome';
import { readTexts } from '#/navigation/routeArgs';
import type { PageRouteDef } from '#/navigation/routeDef';

/** The map on the main page. */
export const togetherTab = { page: () => import('./TogetherTabPage') };

/** The together tab as a page of its own. */
export const playTogetherRoute: PageRouteDef = {
  prefix: '/',
  name: 'play_together',
  page: pageToCome,
};

export interface PlayDetailRouteArgs {
  activityId: string;
}

export const playDetailRoute: PageRouteDef<PlayDetailRouteArgs> = {
  prefix: '/',
  name: 'play_detail',
  page: pageToCome,
  readArgs: ({ query }) => readTexts(query, 'activityId'),
};

export const openPlayDetail = (args: PlayDetailRouteArgs) => openRoute(playDetailRoute, args);

export const playPermissionSettingRoute: PageRouteDef = {
  prefix: '/',
  name: 'play_permission_setting',
  page: pageToCome,
};

/** Where each maker of phones hides the settings that a recording needs. */
export type BackgroundGuideKind =
  | 'xiaomibackground'
  | 'xiaomibattery'
  | 'huaweiautostart'
  | 'oppoautostart'
  | 'vivobackground'
  | 'vivobattery';

export const playPermissionIntroRoute: PageRouteDef<BackgroundGuideKind> = {
  prefix: '/',
  name: 'play_permission_setting_introduce',
  page: pageToCome,
  readArgs: ({ extra }) => (extra as BackgroundGuideKind | undefined) ?? 'xiaomibackground',
};

export const openPlayPermissionIntro = (kind: BackgroundGuideKind) =>
  openRoute(playPermissionIntroRoute, {}, kind);

export const logViewerRoute: PageRouteDef = {
  prefix: '/',
  name: 'together/file_viewer',
  page: pageToCome,
};

export interface ActivityShareArgs {
  videoPath?: string;
  imageData?: Uint8Array;
}

export const activityShareRoute: PageRouteDef<ActivityShareArgs> = {
  prefix: '/',
  name: 'activity_detail_share_page',
  page: pageToCome,
  readArgs: ({ extra }) => (extra as ActivityShareArgs | undefined) ?? {},
};

export const openActivityShare = (args: ActivityShareArgs) =>
  openRoute(activityShareRoute, {}, args);
