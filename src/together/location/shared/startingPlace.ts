import { isEmptyCurrentLocation } from '#/platform/location/currentLocation';
import { wgs84ToGcj02 } from '#/platform/location/datum';
import { distanceKm } from '#/platform/location/distance';
import { type Coordinates, GeoPoint } from '#/platform/location/geoPoint';
import { locationProvider } from '#/platform/location/locationProvider';
import { initialCamera } from '#/platform/map/camera';
import { CityAndTagsModel } from '#/services/cityAndTags';
import { getService } from '#/services/locator';
import { requestAppPermissions } from '#/widgets/permission/appPermissions';
import { showTextToast } from '#/widgets/toast/toasts';

/** The initial centre of a map, and of a search for places. */
export interface StartingPlace {
  /** In GCJ-02. */
  position: GeoPoint;
  /** True for the user's position, false for the centre of the shown city. */
  isOwn: boolean;
}

export function findStartingPlace(): StartingPlace {
  const { currentLocation } = locationProvider;
  if (!isEmptyCurrentLocation(currentLocation)) {
    return { position: toGeoPoint(currentLocation), isOwn: true };
  }
  const { data: city } = getService(CityAndTagsModel).currentCity.getValue();
  const position = city?.locationWgs84 ? wgs84ToGcj02(city.locationWgs84) : initialCamera.target;
  return { position, isOwn: false };
}

/** After a reload, a page may need the city before the home tab has loaded it. */
export function ensureCurrentCity(): void {
  const cities = getService(CityAndTagsModel);
  if (cities.currentCity.getValue().state !== 'success') void cities.loadCurrentCity();
}

/**
 * Calls the listener when another city is shown, and when the user's position becomes known, but not while the user
 * moves. Returns a function that stops it.
 */
export function followStartingPlace(listener: (place: StartingPlace) => void): () => void {
  let known = findStartingPlace();
  const look = () => {
    const place = findStartingPlace();
    const isSame = place.isOwn
      ? known.isOwn
      : !known.isOwn && distanceKm(place.position, known.position) === 0;
    known = place;
    if (!isSame) listener(place);
  };
  const stops = [
    locationProvider.currentLocationStream.listen(look),
    getService(CityAndTagsModel).currentCity.subscribe(look),
  ];
  return () => {
    for (const stop of stops) stop();
  };
}

/** Call it during a tap: it asks for the permission, and shows a toast when no position is found. */
export async function findOwnPosition(): Promise<GeoPoint | undefined> {
  const { allGranted } = await requestAppPermissions(['location']);
  if (!allGranted) return undefined;
  const location = await locationProvider.getCurrentLocation();
  if (!isEmptyCurrentLocation(location)) return toGeoPoint(location);
  showTextToast('暂时找不到你的位置');
  return undefined;
}

const toGeoPoint = ({ latitude, longitude }: Coordinates) => new GeoPoint(latitude, longitude);
