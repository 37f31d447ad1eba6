import { openRoute } from '#/navigation/openRoute';
import type { FullScreenRouteDef } from '#/navigation/routeDef';

export const shopRoute: FullScreenRouteDef = {
  prefix: '',
  name: '/mall_page',
  translucent: true,
  barrier: 'var(--color-shade-60)',
  motion: 'sheet',
  page: () => import('./mall/ShopPage'),
};

/** True when something has been bought. */
export const openShop = () => openRoute<boolean>(shopRoute);

export const rechargeRoute: FullScreenRouteDef = {
  prefix: '',
  name: '/mall_recharge_page',
  translucent: true,
  barrier: 'var(--color-shade-60)',
  motion: 'sheet',
  page: () => import('./recharge/RechargePage'),
};

export const openRecharge = () => openRoute(rechargeRoute);
