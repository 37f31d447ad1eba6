/*
 * Opens a bottom sheet with one place on a map and a bar that leads to the map apps. The page
 * converts the position once, and both halves depend on it. With a position, the map is drawn and
 * the bar opens the sheet of map apps. Without one, a state view takes the room of the map and a
 * tap on the bar shows a toast.
 */
import { coordinateFromLatLngMessage, type GeoPoint } from '#/platform/location/geoPoint';
import type { POI } from '#/proto/gen/peltra/common_pb';
import { useCurrentLocation } from '#/widgets/location/useCurrentLocation';
import { AppMapView, MapMarker } from '#/widgets/map/AppMapView';
import { MapScale } from '#/widgets/map/MapScale';
import { useMapViewController } from '#/widgets/map/useMap';
import { showTitledBottomSheet } from '#/widgets/sheet/bottomSheet';
import { StateView } from '#/widgets/stateViews/StateView';
import { showTextToast } from '#/widgets/toast/toasts';
import { openMapAppSheet } from '../shared/mapAppSheet';
import navigatorUrl from './assets/map_navigator.svg';
import pinUrl from './assets/place_pin.svg';
import { PlaceWords } from './PlaceWords';
import styles from './placeMapPage.module.css';

export function showPlaceMap(place: POI, title: string): Promise<unknown> {
  return showTitledBottomSheet(title, 540, <PlaceMapPage place={place} />);
}

function PlaceMapPage({ place }: { place: POI }) {
  const { name, address, locationGcj02 } = place;
  // Undefined if the place has no `locationGcj02`. The check in the page keeps that case away from
  // `PlaceMap`, which can rely on a position.
  const position = locationGcj02 && coordinateFromLatLngMessage(locationGcj02);

  function navigate() {
    if (position) void openMapAppSheet({ name, address, ...position });
    else showTextToast('位置数据有误, 无法打开地图');
  }

  return (
    <div className={styles.page}>
      <div className={styles.map}>
        {position ? <PlaceMap position={position} /> : <StateView title="没有合适的地点位置" />}
      </div>
      <button type="button" className={styles.bar} onClick={navigate}>
        <PlaceWords name={name || address} address={address} />
        <img src={navigatorUrl} width={56} height={56} alt="导航" />
      </button>
    </div>
  );
}

function PlaceMap({ position }: { position: GeoPoint }) {
  const controller = useMapViewController({ target: position, zoom: 13 });
  // May be missing at first or for good. The map then shows the place alone, and its camera starts
  // at the place either way.
  const person = useCurrentLocation();
  return (
    <AppMapView controller={controller}>
      <MapScale />
      {person && (
        <MapMarker position={person} anchor="center">
          <div className={styles.person} role="img" aria-label="我的位置" />
        </MapMarker>
      )}
      <MapMarker position={position}>
        <img className={styles.pin} src={pinUrl} width={34} height={34} alt="地点" />
      </MapMarker>
    </AppMapView>
  );
}
