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

/** The city that the person chose, if they did. */
export const openCityPage = () => openRoute<City>(cityRoute);

/** Asks before an offline map is loaded over mobile data. */
export const offlineMapTrafficRoute: FullScreenRouteDef = {
  prefix: '',
  name: '/custom_alert_page',
  translucent: true,
  barrier: 'var(--color-shade-60)',
  page: () => import('./offlineMaps/MobileDataQuestion'),
};

/** Shows where a place is, and leads on to a map app. */
export async function openPlaceMap(place: POI, title: string): Promise<void> {
  const { showPlaceMap } = await import('./places/PlaceMapPage');
  await showPlaceMap(place, title);
}

/**
 * Lets the person put a pin on a map. None when they leave it without a choice. It begins at `subject`, or else
 * where they are, or in the city that the app shows.
 */
export async function openPoiPicker(
  setting: PoiPickerSetting,
  subject?: Coordinates,
): Promise<PickedPlace | undefined> {
  const { showPoiPicker } = await import('./places/PoiPickerPage');
  return showPoiPicker(setting, subject);
}

/** Whether maps may be loaded over mobile data; nothing when the question is closed. */
export const openOfflineMapQuestion = () => openRoute<DownloadPermission>(offlineMapTrafficRoute);
