import { navigation } from '#/navigation/navigator';
import { openRoute } from '#/navigation/openRoute';
import { readTexts } from '#/navigation/routeArgs';
import type { PageRouteDef } from '#/navigation/routeDef';
import type { Coordinates } from '#/platform/location/geoPoint';
import type { UserBaseProfile } from '#/proto/gen/peltra/person_pb';
import type { Activity } from '#/proto/gen/together_pb';
import { mainTabs } from '#/services/mainTabs';
import type { MetPet } from './track/listMetPets';

/** The map on the main page. */
export const togetherTab = { page: () => import('./tab/TogetherTabPage') };

/** Closes all pages above the main one. */
export const showTogetherTab = (): Promise<void> =>
  navigation.goLocation(`/?tabIndex=${mainTabs.indexOf('together')}`);

/** Whether the map is where somebody wants to begin: their workout can go on there. */
export async function hasOpenWorkout(): Promise<boolean> {
  const workouts = await import('./shared/openWorkout');
  return workouts.hasOpenWorkout();
}

export const playTogetherRoute: PageRouteDef = {
  prefix: '/',
  name: 'play_together',
  motion: 'none',
  page: () => import('./tab/PlayTogetherPage'),
};

export interface PlayDetailRouteArgs {
  /** The backend's, or that of a workout that is on this phone. */
  activityId: string;
  /** Who has recorded it; the workout itself doesn't tell. */
  userId?: string | undefined;
}

export const playDetailRoute: PageRouteDef<PlayDetailRouteArgs> = {
  prefix: '/',
  name: 'play_detail',
  page: () => import('./detail/ActivityDetailPage'),
  readArgs: ({ query }) => readTexts(query, 'activityId', 'userId'),
};

export const openPlayDetail = (args: PlayDetailRouteArgs) => openRoute(playDetailRoute, args);

export const playPermissionSettingRoute: PageRouteDef = {
  prefix: '/',
  name: 'play_permission_setting',
  page: () => import('./permissions/PlayPermissionSettingsPage'),
};

const backgroundGuideKinds = [
  'xiaomibackground',
  'xiaomibattery',
  'huaweiautostart',
  'oppoautostart',
  'vivobackground',
  'vivobattery',
] as const;

/** Where each maker of phones hides the settings that keep an app alive. */
export type BackgroundGuideKind = (typeof backgroundGuideKinds)[number];

export const playPermissionIntroRoute: PageRouteDef<BackgroundGuideKind> = {
  prefix: '/',
  name: 'play_permission_setting_introduce',
  page: () => import('./permissions/PlayPermissionIntroPage'),
  readArgs: ({ extra }) =>
    backgroundGuideKinds.find((kind) => kind === extra) ?? 'xiaomibackground',
};

export const openPlayPermissionIntro = (kind: BackgroundGuideKind) =>
  openRoute(playPermissionIntroRoute, {}, kind);

export const logViewerRoute: PageRouteDef = {
  prefix: '/',
  name: 'together/file_viewer',
  page: () => import('./logs/LogViewerPage'),
};

/** A finished workout as its page shows it. */
export interface ActivityShareArgs {
  activity: Activity;
  /** In stretches, with the pauses between them. */
  way: Coordinates[][];
  metPets: MetPet[];
  walker: UserBaseProfile | undefined;
}

/** Without arguments after a reload. */
export const activityShareRoute: PageRouteDef<ActivityShareArgs | undefined> = {
  prefix: '/',
  name: 'activity_detail_share_page',
  page: () => import('./share/ActivitySharePage'),
  readArgs: ({ extra }) => extra as ActivityShareArgs | undefined,
};

export const openActivityShare = (workout: ActivityShareArgs) =>
  openRoute(activityShareRoute, {}, workout);
