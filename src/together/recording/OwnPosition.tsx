/*
 * Draws a marker at the phone's current position and follows its changes, but doesn't start
 * locating; TogetherMapModel does that while the map is shown.
 */
import { useSyncExternalStore } from 'react';
import { isEmptyCurrentLocation } from '#/platform/location/currentLocation';
import { locationProvider } from '#/platform/location/locationProvider';
import { MapMarker } from '#/widgets/map/AppMapView';
import styles from './togetherTab.module.css';

/** Goes with the person, once the phone knows where they are. */
export function OwnPosition() {
  // The stream only tells React to look again; the position itself comes from currentLocation.
  const position = useSyncExternalStore(
    (listener) => locationProvider.currentLocationStream.listen(listener),
    () => locationProvider.currentLocation,
  );
  if (isEmptyCurrentLocation(position)) return null;
  return (
    <MapMarker position={position} anchor="center">
      <div className={styles.person} role="img" aria-label="我的位置" />
    </MapMarker>
  );
}
