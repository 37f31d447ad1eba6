import { openRoute } from '#/navigation/openRoute';
import { readFlag, readTexts, requireExtra, requireTexts } from '#/navigation/routeArgs';
import type { PageRouteDef } from '#/navigation/routeDef';
import type { UserBaseProfile } from '#/proto/gen/peltra/person_pb';

/** The own profile as a tab of the main page. */
export const profileTab = { page: () => import('./home/ProfileTabPage') };

export const userBlocklistRoute: PageRouteDef = {
  prefix: '/',
  name: 'user_blocklist',
  page: () => import('./people/BlockListPage'),
};

export const settingsRoute: PageRouteDef = {
  prefix: '/',
  name: 'settings',
  page: () => import('./settings/SettingsPage'),
};

export const editProfileRoute: PageRouteDef = {
  prefix: '/',
  name: 'edit_profile',
  page: () => import('./editing/EditProfilePage'),
};

export const aboutRoute: PageRouteDef = {
  prefix: '/',
  name: 'about',
  page: () => import('./settings/AboutPage'),
};

/** Asks a new user for their public profile. */
export const completeProfileRoute: PageRouteDef = {
  prefix: '/',
  name: 'complete_profile',
  page: () => import('./onboarding/CompleteProfilePage'),
};

export const accountManageRoute: PageRouteDef = {
  prefix: '/',
  name: 'account_manage',
  page: () => import('./account/AccountManagePage'),
};

/** News about the user's orders. */
export const myOrderMessagesRoute: PageRouteDef = {
  prefix: '/',
  name: 'my_order_messages',
  page: () => import('./messages/MyOrderMessagesPage'),
};

/** The people whom a person follows, or their followers. */
export type FollowListType = 'following' | 'follower';

export interface FollowPageRouteArgs {
  userId: string;
  type: FollowListType;
}

export const followRoute: PageRouteDef<FollowPageRouteArgs> = {
  prefix: '/',
  name: 'follow_page',
  page: () => import('./people/FollowPage'),
  readArgs: ({ query }) => {
    const { userId, type } = requireTexts(query, 'userId', 'type');
    if (type !== 'following' && type !== 'follower') throw new Error(`no list is called "${type}"`);
    return { userId, type };
  },
};

export const openFollowPage = (args: FollowPageRouteArgs) => openRoute(followRoute, args);

export interface ProfilePageRouteArgs {
  userId: string;
  hasBackButton: boolean;
  /** The profile as far as a list knows it, shown until the page has loaded. */
  preview?: UserBaseProfile | undefined;
}

export const profileRoute: PageRouteDef<ProfilePageRouteArgs> = {
  prefix: '/',
  name: 'profile_page',
  page: () => import('./home/ProfilePage'),
  readArgs: ({ query, extra }) => ({
    ...readTexts(query, 'userId'),
    hasBackButton: readFlag(query, 'hasBackButton'),
    preview: extra as UserBaseProfile | undefined,
  }),
};

export const openProfilePage = (userId: string, preview?: UserBaseProfile) =>
  openRoute(profileRoute, { userId, hasBackButton: true }, preview);

export const scanLoginRoute: PageRouteDef = {
  prefix: '/unauth/',
  name: 'scanLogin',
  page: () => import('./scan/ScanLoginPage'),
};

export interface ScanLoginConfirmArgs {
  token: string;
}

/**
 * One tap on this page signs a web page in. So the token must come from the scanner, not from the URL, which could be a
 * stranger's link.
 */
export const scanLoginConfirmRoute: PageRouteDef<ScanLoginConfirmArgs> = {
  prefix: '/unauth/',
  name: 'scanLoginConfirm',
  page: () => import('./scan/ScanLoginConfirmPage'),
  readArgs: requireExtra,
};

export const openScanLoginConfirm = (args: ScanLoginConfirmArgs) =>
  openRoute(scanLoginConfirmRoute, {}, args);
