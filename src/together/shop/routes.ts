import { openRoute } from '#/navigation/openRoute';
import type { FullScreenRouteDef } from '#/navigation/routeDef';
import { pageToCome } from '#/widgets/toCome/pageToCome';

export const shopRoute: FullScreenRouteDef = {
  prefix: '',
  name: '/mall_page',
  translucent: true,
  ...pageToCome('商店'),
};

/** True when something has been bought. */
export const openShop = () => openRoute<boolean>(shopRoute);

export const rechargeRoute: FullScreenRouteDef = {
  prefix: '',
  name: '/mall_recharge_page',
  translucent: true,
  ...pageToCome('充值'),
};

export const openRecharge = () => openRoute(rechargeRoute);
