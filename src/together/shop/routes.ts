import type { FullScreenRouteDef } from '#/navigation/routeDef';
import { pageToCome } from '#/widgets/toCome/pageToCome';

export interface ShopRouteArgs {
  /** The balance as the opener shows it. */
  balanceText: string;
}

export const shopRoute: FullScreenRouteDef<ShopRouteArgs | undefined> = {
  prefix: '',
  name: '/mall_page',
  translucent: true,
  ...pageToCome('商店'),
  readArgs: ({ extra }) => extra as ShopRouteArgs | undefined,
};

export const rechargeRoute: FullScreenRouteDef<ShopRouteArgs | undefined> = {
  prefix: '',
  name: '/mall_recharge_page',
  translucent: true,
  ...pageToCome('充值'),
  readArgs: ({ extra }) => extra as ShopRouteArgs | undefined,
};
