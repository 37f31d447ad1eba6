import { openRoute } from '#/navigation/openRoute';
import type { FullScreenRouteDef, PageRouteDef } from '#/navigation/routeDef';
import type { City } from '#/services/cityAndTags';
import { pageToCome } from '#/widgets/toCome/pageToCome';

export const cityRoute: PageRouteDef = {
  prefix: '/',
  name: 'city_page',
  page: () => import('./CityPage'),
};

/** The city that the person chose, if they did. */
export const openCityPage = () => openRoute<City>(cityRoute);

/** Asks before an offline map is loaded over mobile data. */
export const offlineMapTrafficRoute: FullScreenRouteDef = {
  prefix: '',
  name: '/custom_alert_page',
  translucent: true,
  ...pageToCome('流量提醒'),
};
