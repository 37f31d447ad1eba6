import { navigation } from '#/navigation/navigator';
import { openRoute } from '#/navigation/openRoute';
import { readTexts } from '#/navigation/routeArgs';
import type { PageRouteDef } from '#/navigation/routeDef';
import type { Coordinates } from '#/platform/location/geoPoint';
import type { UserBaseProfile } from '#/proto/gen/peltra/person_pb';
import type { Activity } from '#/proto/gen/together_pb';
import { mainTabs } from '#/services/mainTabs';
import type { MetPet } from './track/listMetPets';

/** The tab with the map. */
export const togetherTab = { page: () => import('./tab/TogetherTabPage') };

/** Closes all pages above the main page. */
export const showTogetherTab = (): Promise<void> =>
  navigation.goLocation(`/?tabIndex=${mainTabs.indexOf('together')}`);

/** Returns true if the app should start on the map, because a workout can be continued there. */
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
  /** The id of the backend, or of a workout that is stored on this phone. */
  activityId: string;
  /** The user who recorded the workout. The workout itself doesn't contain it. */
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

/** Each maker of phones has other settings that let an app run in the background. */
export type BackgroundGuideKind = (typeof backgroundGuideKinds)[number];

export const playPermissionIntroRoute: PageRouteDef<BackgroundGuideKind> = {
  prefix: '/',
  name: 'play_permission_setting_introduce',
  page: () => import('./permissions/PlayPermissionIntroPage'),
  readArgs: ({ query }) =>
    backgroundGuideKinds.find((kind) => kind === query.get('kind')) ?? 'xiaomibackground',
};

export const openPlayPermissionIntro = (kind: BackgroundGuideKind) =>
  openRoute(playPermissionIntroRoute, { kind });

export const logViewerRoute: PageRouteDef = {
  prefix: '/',
  name: 'together/file_viewer',
  page: () => import('./logs/LogViewerPage'),
};

/** A finished workout with everything that its poster shows. */
export interface ActivityShareArgs {
  activity: Activity;
  /** The sections of the track between pauses. */
  way: Coordinates[][];
  metPets: MetPet[];
  walker: UserBaseProfile | undefined;
}

/** The arguments are lost in a reload. */
export const activityShareRoute: PageRouteDef<ActivityShareArgs | undefined> = {
  prefix: '/',
  name: 'activity_detail_share_page',
  page: () => import('./share/ActivitySharePage'),
  readArgs: ({ extra }) => extra as ActivityShareArgs | undefined,
};

export const openActivityShare = (workout: ActivityShareArgs) =>
  openRoute(activityShareRoute, {}, workout);
