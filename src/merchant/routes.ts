import { navigation } from '#/navigation/navigator';
import { openRoute } from '#/navigation/openRoute';
import { readTexts, requireExtra } from '#/navigation/routeArgs';
import { buildRouteLocation, type PageRouteDef, type RouteState } from '#/navigation/routeDef';
import type { MerchantType } from '#/proto/gen/peltra/merchant_pb';

/**
 * A number instead of `MerchantType.UNSPECIFIED`, so that the start bundle doesn't contain the messages of merchants.
 */
const unspecifiedType: MerchantType = 0;

/** Pages about a club's income keep their club when the user begins to act for another one. */
interface ClubIncomeArgs {
  /** Empty in a URL from outside, which means the club that the user acts for. */
  clubId: string;
}

export const operateStatsRoute: PageRouteDef<ClubIncomeArgs> = {
  prefix: '/',
  name: 'operate_stats_page',
  page: () => import('./income/EarningsPage'),
  readArgs: ({ query }) => readTexts(query, 'clubId'),
};

export const openOperateStatsPage = (clubId: string) => openRoute(operateStatsRoute, { clubId });

export interface CampaignStatsPageArgs extends ClubIncomeArgs {
  campaignId: string;
}

export const campaignStatsRoute: PageRouteDef<CampaignStatsPageArgs> = {
  prefix: '/',
  name: 'campaign_stats_page',
  page: () => import('./income/CampaignStatsPage'),
  readArgs: ({ query }) => readTexts(query, 'campaignId', 'clubId'),
};

export const openCampaignStats = (args: CampaignStatsPageArgs) =>
  openRoute(campaignStatsRoute, args);

export interface SettleDetailPageArgs extends ClubIncomeArgs {
  /** A decimal number as text. Empty when it is unknown. */
  amount: string;
}

export const settleDetailRoute: PageRouteDef<SettleDetailPageArgs> = {
  prefix: '/',
  name: 'settle_detail_page',
  page: () => import('./income/SettleDetailPage'),
  readArgs: ({ query }) => readTexts(query, 'amount', 'clubId'),
};

export const openSettleDetail = (args: SettleDetailPageArgs) => openRoute(settleDetailRoute, args);

export const chooseIdentityRoute: PageRouteDef = {
  prefix: '/',
  name: 'choose_identity_page',
  page: () => import('./becoming/ChooseIdentityPage'),
};

export const openChooseIdentityPage = () => openRoute(chooseIdentityRoute);

export const createMerchantRoute: PageRouteDef<MerchantType> = {
  prefix: '/',
  name: 'create_merchant_page',
  page: () => import('./becoming/CreateMerchantPage'),
  readArgs: readMerchantType,
};

export const openCreateMerchant = (merchantType: MerchantType) =>
  openRoute(createMerchantRoute, { merchantType }, merchantType);

/** The URL has the type, too, since phones may close the app while its camera is open. */
function readMerchantType({ extra, query }: RouteState): MerchantType {
  return (extra as MerchantType | undefined) ?? Number(query.get('merchantType'));
}

export interface MerchantStatusPageArgs {
  /** Why the review failed. */
  reason: string;
  source: string;
  isUploadPic: boolean;
  merchantType: MerchantType;
}

export const merchantStatusRoute: PageRouteDef<MerchantStatusPageArgs> = {
  prefix: '/',
  name: 'merchant_status_page',
  page: () => import('./becoming/MerchantReviewFailedPage'),
  readArgs: (state) => ({
    reason: '',
    source: '',
    isUploadPic: false,
    merchantType: unspecifiedType,
    ...requireExtra<Partial<MerchantStatusPageArgs>>(state),
  }),
};

export const openMerchantStatus = (args: Partial<MerchantStatusPageArgs>) =>
  openRoute(merchantStatusRoute, {}, args);

export const updateMerchantImageRoute: PageRouteDef<MerchantType> = {
  prefix: '/',
  name: 'update_merchant_image_page',
  page: () => import('./becoming/UpdateMerchantImagePage'),
  readArgs: readMerchantType,
};

/** Replaces the page that has asked for new photos. */
export const replaceWithUpdateMerchantImage = (merchantType: MerchantType) =>
  navigation.replaceLocation(
    buildRouteLocation(updateMerchantImageRoute, { merchantType }),
    merchantType,
  );

export const merchantExampleImageRoute: PageRouteDef = {
  prefix: '/',
  name: 'example_image_merchant',
  page: () => import('./becoming/MerchantExamplePage'),
};

export const openMerchantExamples = () => openRoute(merchantExampleImageRoute);
