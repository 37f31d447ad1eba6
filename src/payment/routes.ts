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

export interface PlaceOrderRouteArgs {
  postId: string;
  campaignId: string;
  /** Of the order to be paid; a new one is made without it. */
  orderId?: string;
  /** The JSON text of a list: the ids of those whom the new order shall insure. */
  policyholderList?: string;
}

export const placeOrderRoute: PageRouteDef<PlaceOrderRouteArgs> = {
  prefix: '/',
  name: 'place_order',
  page: () => import('./order/PlaceOrderPage'),
  readArgs: ({ query }) => {
    const withoutNull = (key: string) => (query.get(key) ?? '').replace(/^null$/, '');
    return {
      postId: withoutNull('postId'),
      campaignId: withoutNull('campaignId'),
      orderId: withoutNull('orderId') || undefined,
      policyholderList: query.get('policyholderList') ?? undefined,
    };
  },
};

export const openPlaceOrder = (args: PlaceOrderRouteArgs) => openRoute(placeOrderRoute, args);

export interface PolicyholderListRouteArgs {
  /** The JSON text of a list: the ids of those chosen so far. */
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
 * Answers who is to be insured, whichever way the person comes back; `undefined` when the list never
 * came, and the choice made before stands.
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
  // The page asks first.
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
  /** The web address of a policy's file. */
  filePath: string;
}

export interface FilePreviewSource {
  /** Anybody may have chosen the address: the person is asked before another host is. */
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
