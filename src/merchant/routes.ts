import { openRoute } from '#/navigation/openRoute';
import { readTexts, requireExtra } from '#/navigation/routeArgs';
import type { PageRouteDef } from '#/navigation/routeDef';
import type { MerchantType } from '#/proto/gen/peltra/merchant_pb';
import { pageToCome } from '#/widgets/toCome/pageToCome';

/** Written as its number: the start of the app doesn't wait for the merchants' messages. */
const unspecifiedType: MerchantType = 0;

export const operateStatsRoute: PageRouteDef = {
  prefix: '/',
  name: 'operate_stats_page',
  ...pageToCome('运营数据'),
};

export const openOperateStatsPage = () => openRoute(operateStatsRoute);

export interface CampaignStatsPageArgs {
  campaignId: string;
}

export const campaignStatsRoute: PageRouteDef<CampaignStatsPageArgs> = {
  prefix: '/',
  name: 'campaign_stats_page',
  ...pageToCome('活动数据'),
  readArgs: ({ query }) => readTexts(query, 'campaignId'),
};

export const openCampaignStats = (args: CampaignStatsPageArgs) =>
  openRoute(campaignStatsRoute, args);

export interface SettleDetailPageArgs {
  /** A decimal number as text, as the backend gives it. */
  amount?: string;
}

export const settleDetailRoute: PageRouteDef<SettleDetailPageArgs> = {
  prefix: '/',
  name: 'settle_detail_page',
  ...pageToCome('结算明细'),
  readArgs: ({ query }) => ({ amount: query.get('amount') ?? undefined }),
};

export const openSettleDetail = (args: SettleDetailPageArgs) => openRoute(settleDetailRoute, args);

export const chooseIdentityRoute: PageRouteDef = {
  prefix: '/',
  name: 'choose_identity_page',
  ...pageToCome('选择商户身份'),
};

export const openChooseIdentityPage = () => openRoute(chooseIdentityRoute);

export const createMerchantRoute: PageRouteDef<MerchantType> = {
  prefix: '/',
  name: 'create_merchant_page',
  ...pageToCome('商户入驻'),
  readArgs: requireExtra,
};

export const openCreateMerchant = (type: MerchantType) => openRoute(createMerchantRoute, {}, type);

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
  ...pageToCome('商户审核'),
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
  ...pageToCome('商户资料照片'),
  readArgs: ({ extra }) => (extra as MerchantType | undefined) ?? unspecifiedType,
};

export const merchantExampleImageRoute: PageRouteDef = {
  prefix: '/',
  name: 'example_image_merchant',
  ...pageToCome('示例照片'),
};
