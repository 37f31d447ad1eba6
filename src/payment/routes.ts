import { openRoute } from '#/navigation/openRoute';
import {
  chosenByApp,
  readFlag,
  readTexts,
  requireTexts,
  requireWebUrl,
} from '#/navigation/routeArgs';
import type { FullScreenRouteDef, PageRouteDef } from '#/navigation/routeDef';
import type { IdentityInfo } from '#/proto/gen/peltra/identity_pb';
import type { LoadedGroup } from './order/placeOrderData';

export interface PlaceOrderRouteArgs {
  postId: string;
  campaignId: string;
  /** The order to pay. Without it, the page creates one. */
  orderId?: string;
  /** The ids of the people to insure, as a JSON list. */
  policyholderList?: string;
  /** The chosen number of tickets. */
  ticketCount?: number;
  /** The ids of the user's earlier orders, as a JSON list. Set until the details of the new order are sent. */
  olderOrderIds?: string;
}

export interface PlaceOrderPageArgs extends PlaceOrderRouteArgs {
  /** The group as the campaign's page has shown it. Undefined after a reload, and for a link. */
  seen?: LoadedGroup | undefined;
}

export const placeOrderRoute: PageRouteDef<PlaceOrderPageArgs> = {
  prefix: '/',
  name: 'place_order',
  page: () => import('./order/PlaceOrderPage'),
  readArgs: ({ query, extra }) => {
    const withoutNull = (key: string) => (query.get(key) ?? '').replace(/^null$/, '');
    return {
      postId: withoutNull('postId'),
      campaignId: withoutNull('campaignId'),
      orderId: withoutNull('orderId') || undefined,
      policyholderList: query.get('policyholderList') ?? undefined,
      ticketCount: Math.trunc(Number(query.get('ticketCount'))) || undefined,
      olderOrderIds: query.get('olderOrderIds') ?? undefined,
      seen: extra as LoadedGroup | undefined,
    };
  },
};

export const openPlaceOrder = (args: PlaceOrderRouteArgs) => openRoute(placeOrderRoute, args);

export interface PolicyholderListRouteArgs {
  /** The ids of the chosen people, as a JSON list. */
  policyholderList: string;
}

export const policyholderListRoute: PageRouteDef<PolicyholderListRouteArgs> = {
  prefix: '/',
  name: 'policyholderList',
  page: () => import('./insurance/PolicyholderListPage'),
  readArgs: ({ query }) => readTexts(query, 'policyholderList'),
  needsOpener: () => true,
};

/**
 * Resolves with the people to insure, whichever way the page closes. Undefined if the list never loaded: then the old
 * choice stays.
 */
export const openPolicyholderList = (chosenIds: readonly string[]) =>
  openRoute<IdentityInfo[]>(policyholderListRoute, { policyholderList: JSON.stringify(chosenIds) });

export interface InsuranceRouteArgs {
  campaignID: string;
  participateID?: string;
  edit: boolean;
}

export const insuranceRoute: FullScreenRouteDef<InsuranceRouteArgs> = {
  prefix: '/',
  name: 'insurance',
  translucent: true,
  barrier: 'var(--color-shade-60)',
  // The page asks before it closes.
  closesOnBarrierTap: false,
  page: () => import('./insurance/InsurancePage'),
  readArgs: ({ query }) => ({
    ...requireTexts(query, 'campaignID'),
    participateID: query.get('participateID') ?? undefined,
    edit: readFlag(query, 'edit'),
  }),
};

export const openInsurance = (args: InsuranceRouteArgs) => openRoute(insuranceRoute, args);

export interface FilePreviewRouteArgs {
  /** The URL of a policy's file. */
  filePath: string;
}

export interface FilePreviewSource {
  /** True if the URL may come from anybody: the page then asks before it loads a file from another host. */
  isFromOutside: boolean;
}

export const filePreviewRoute: PageRouteDef<FilePreviewRouteArgs & FilePreviewSource> = {
  prefix: '/',
  name: 'preview_path',
  page: () => import('./insurance/FilePreviewPage'),
  readArgs: ({ query, extra }) => ({
    filePath: requireWebUrl(query, 'filePath'),
    isFromOutside: extra !== chosenByApp,
  }),
};

export const openFilePreview = (args: FilePreviewRouteArgs) =>
  openRoute(filePreviewRoute, args, chosenByApp);
