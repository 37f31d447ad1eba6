import { pageToCome } from '#/navigation/pageToCome';
import type { FullScreenRouteDef, PageRouteDef } from '#/navigation/routeDef';

export const cityRoute: PageRouteDef = { prefix: '/', name: 'city_page', page: pageToCome };

/** Asks before an offline map is loaded over mobile data. */
export const offlineMapTrafficRoute: FullScreenRouteDef = {
  prefix: '',
  name: '/custom_alert_page',
  translucent: true,
  page: pageToCome,
};
