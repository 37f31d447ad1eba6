import { openRoute } from '#/navigation/openRoute';
import type { FullScreenRouteDef, PageRouteDef } from '#/navigation/routeDef';
import type { Coordinates } from '#/platform/location/geoPoint';
import type { PickedPlace } from '#/platform/map/searchPoiAround';
import type { POI } from '#/proto/gen/peltra/common_pb';
import type { City } from '#/services/cityAndTags';
import type { PoiPickerSetting } from './places/PoiPickerPage';
import type { DownloadPermission } from './shared/offlineMaps/downloadPermission';

export const cityRoute: PageRouteDef = {
  prefix: '/',
  name: 'city_page',
  page: () => import('./CityPage'),
  needsOpener: () => true,
};

/** Resolves with the chosen city, or with undefined if the user goes back. */
export const openCityPage = () => openRoute<City>(cityRoute);

/** Asks the user before an offline map is downloaded over mobile data. */
export const offlineMapTrafficRoute: FullScreenRouteDef = {
  prefix: '',
  name: '/custom_alert_page',
  translucent: true,
  barrier: 'var(--color-shade-60)',
  page: () => import('./offlineMaps/MobileDataQuestion'),
};

/** Shows a place on a map, with a link to map apps. */
export async function openPlaceMap(place: POI, title: string): Promise<void> {
  const { showPlaceMap } = await import('./places/PlaceMapPage');
  await showPlaceMap(place, title);
}

/**
 * Lets the user choose a position on a map. Resolves with undefined if they go back. The map starts at `subject`, at
 * the user's position, or in the current city.
 */
export async function openPoiPicker(
  setting: PoiPickerSetting,
  subject?: Coordinates,
): Promise<PickedPlace | undefined> {
  const { showPoiPicker } = await import('./places/PoiPickerPage');
  return showPoiPicker(setting, subject);
}

/** Resolves with the user's answer, or with undefined if they go back. */
export const openOfflineMapQuestion = () => openRoute<DownloadPermission>(offlineMapTrafficRoute);
