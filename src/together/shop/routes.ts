import { pageToCome } from '#/navigation/pageToCome';
import type { FullScreenRouteDef } from '#/navigation/routeDef';

export interface ShopRouteArgs {
  /** The balance as the opener shows it. */
  balanceText: string;
}

export const shopRoute: FullScreenRouteDef<ShopRouteArgs | undefined> = {
  prefix: '',
  name: '/mall_page',
  translucent: true,
  page: pageToCome,
  readArgs: ({ extra }) => extra as ShopRouteArgs | undefined,
};

export const rechargeRoute: FullScreenRouteDef<ShopRouteArgs | undefined> = {
  prefix: '',
  name: '/mall_recharge_page',
  translucent: true,
  page: pageToCome,
  readArgs: ({ extra }) => extra as ShopRouteArgs | undefined,
};
