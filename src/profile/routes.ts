import { openRoute } from '#/navigation/openRoute';
import { readFlag, readTexts, requireExtra, requireTexts } from '#/navigation/routeArgs';
import type { PageRouteDef } from '#/navigation/routeDef';
import type { UserBaseProfile } from '#/proto/gen/peltra/person_pb';

/** The person's own page on the main page. */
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

/** Asks a new person for what the others see of them. */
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

/** What became of the campaigns that the person has joined. */
export const myOrderMessagesRoute: PageRouteDef = {
  prefix: '/',
  name: 'my_order_messages',
  page: () => import('./messages/MyOrderMessagesPage'),
};

/** Those whom somebody follows, or their fans. */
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
  /** What a list knows of the person already: shown until the page has its own answer. */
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
 * One tap here signs a web page in. The token comes from the scanner's hand only, never from the
 * address, where a stranger's link could have put it.
 */
export const scanLoginConfirmRoute: PageRouteDef<ScanLoginConfirmArgs> = {
  prefix: '/unauth/',
  name: 'scanLoginConfirm',
  page: () => import('./scan/ScanLoginConfirmPage'),
  readArgs: requireExtra,
};

export const openScanLoginConfirm = (args: ScanLoginConfirmArgs) =>
  openRoute(scanLoginConfirmRoute, {}, args);
