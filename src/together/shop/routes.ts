/*
 * Defines the shop and the recharge as sheets over a dimmed page, each with a function that opens
 * it.
 */
import { openRoute } from '#/navigation/openRoute';
import type { FullScreenRouteDef } from '#/navigation/routeDef';

export const shopRoute: FullScreenRouteDef = {
  prefix: '',
  name: '/mall_page',
  translucent: true,
  barrier: 'var(--color-shade-60)',
  motion: 'sheet',
  // The dynamic import loads the page's code only when the route asks for it.
  page: () => import('./mall/ShopPage'),
};

/** Resolves with true after a purchase. */
export const openShop = () => openRoute<boolean>(shopRoute);

export const rechargeRoute: FullScreenRouteDef = {
  prefix: '',
  name: '/mall_recharge_page',
  translucent: true,
  barrier: 'var(--color-shade-60)',
  motion: 'sheet',
  // RechargePage has to remain a default export for this import.
  page: () => import('./recharge/RechargePage'),
};

export const openRecharge = () => openRoute(rechargeRoute);
