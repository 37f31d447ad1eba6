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

/** Where a map begins, and from where places are looked for. */
export interface StartingPlace {
  /** In GCJ-02. */
  position: GeoPoint;
  /** The person is there. Otherwise it is the middle of the city that the app shows. */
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

/** After a reload a page may be the first that needs the city. */
export function ensureCurrentCity(): void {
  const cities = getService(CityAndTagsModel);
  if (cities.currentCity.getValue().state !== 'success') void cities.loadCurrentCity();
}

/**
 * Tells when another city is shown, and when it becomes known where the person is; not where they go
 * from there. Returns the way to stop listening.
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

/** For a tap: asks the person for the permission, and says so when they can't be found. */
export async function findOwnPosition(): Promise<GeoPoint | undefined> {
  const { allGranted } = await requestAppPermissions(['location']);
  if (!allGranted) return undefined;
  const location = await locationProvider.getCurrentLocation();
  if (!isEmptyCurrentLocation(location)) return toGeoPoint(location);
  showTextToast('暂时找不到你的位置');
  return undefined;
}

const toGeoPoint = ({ latitude, longitude }: Coordinates) => new GeoPoint(latitude, longitude);
