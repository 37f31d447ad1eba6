/*
 * Defines the locations of the start, the main tabs, the log-in and the SMS code. Each page sits
 * behind a dynamic import, so its module is loaded when page() is first called. The main page
 * reads its arguments from the query, while the two code pages take callbacks, which no query can
 * carry, and so get them as the extra that their open functions pass to openRoute.
 */
import { openRoute } from '#/navigation/openRoute';
import { requireExtra } from '#/navigation/routeArgs';
import {
  buildRouteLocation,
  type FullScreenRouteDef,
  type PageRouteDef,
} from '#/navigation/routeDef';
import type { SmsVerificationType } from '#/proto/gen/peltra/auth_pb';
import { type MainTab, mainTabs } from '#/services/mainTabs';
import { type MainTabRouteArgs, readMainTabArgs } from './tabs/mainTabArgs';

export const splashRoute: FullScreenRouteDef = {
  prefix: '',
  name: '/splash',
  translucent: true,
  motion: 'none',
  page: () => import('./splash/SplashPage'),
};

export const privacyConsentRoute: FullScreenRouteDef = {
  prefix: '',
  name: '/unauth/privacy_page',
  translucent: true,
  motion: 'none',
  page: () => import('./splash/PrivacyConsentPage'),
};

/**
 * Prefix and name join to '//', which parseLocation has to treat like '/': the tests reach this
 * route with '/?tabIndex=7'.
 */
export const mainRoute: PageRouteDef<MainTabRouteArgs> = {
  prefix: '/',
  name: '/',
  page: () => import('./tabs/MainTabPage'),
  readArgs: ({ query }) => readMainTabArgs(query),
};

/**
 * The location carries the position of the tab in mainTabs and not its name, so reordering that
 * list gives the same tab another number.
 */
export function buildMainTabLocation(tab: MainTab): string {
  return buildRouteLocation(mainRoute, { tabIndex: mainTabs.indexOf(tab) });
}

/**
 * The account service goes to '/unauth' by its literal text, so a new name here must be repeated
 * there.
 */
export const loginRoute: PageRouteDef = {
  prefix: '',
  name: '/unauth',
  page: () => import('./login/LoginPage'),
};

export interface CellphoneEntryArgs {
  /** Shown under the page's title. */
  description: string;
  /** The placeholder of the field. */
  hint: string;
  onNumberEntered: (cellphone: string) => Promise<void>;
}

export const cellphoneEntryRoute: PageRouteDef<CellphoneEntryArgs> = {
  prefix: '/unauth/',
  name: 'get_cellphone',
  page: () => import('./login/CellphoneEntryPage'),
  readArgs: requireExtra,
};

/**
 * The empty object is the query: the arguments stay out of the location.
 */
export const openCellphoneEntry = (args: CellphoneEntryArgs) =>
  openRoute(cellphoneEntryRoute, {}, args);

export interface SmsVerifyArgs {
  /** As typed, without the country code. */
  cellphone: string;
  countryCode: string;
  type: SmsVerificationType;
  /** A code that was already sent. If undefined, the page requests one. */
  sent?: { challengeToken: string; sentAt: Date } | undefined;
  onCodeSent?: (challengeToken: string) => void;
  /** Resolves with "refused" after a wrong code. The user can then request another one at once. */
  onCodeEntered: (challengeToken: string, verifyCode: string) => Promise<'refused' | undefined>;
}

export const smsVerifyRoute: PageRouteDef<SmsVerifyArgs> = {
  prefix: '/unauth/',
  name: 'sms_verify',
  page: () => import('./login/SmsVerifyPage'),
  readArgs: requireExtra,
};

export const openSmsVerify = (args: SmsVerifyArgs) => openRoute(smsVerifyRoute, {}, args);
