import { useEffect, useState } from 'react';
import { isEmptyCurrentLocation } from '#/platform/location/currentLocation';
import { distanceKmText } from '#/platform/location/distance';
import type { Coordinates } from '#/platform/location/geoPoint';
import { locationProvider } from '#/platform/location/locationProvider';
import styles from './distanceLabel.module.css';

interface DistanceLabelProps {
  /** In GCJ-02, like the position of the phone. Without it there is only the text. */
  place: Coordinates | undefined;
  text: string;
  className?: string;
}

/** A place's name, led by the way there once the app knows where the person is. */
export function DistanceLabel({ place, text, className = '' }: DistanceLabelProps) {
  const [location, setLocation] = useState(locationProvider.currentLocation);
  useEffect(() => {
    let isShown = true;
    locationProvider.getCachedCurrentLocation().then((found) => isShown && setLocation(found));
    return () => {
      isShown = false;
    };
  }, []);
  const distance =
    place && !isEmptyCurrentLocation(location) && `${distanceKmText(location, place)}km `;
  return (
    <span className={`${styles.label} ${className}`}>
      {distance}
      {text}
    </span>
  );
}
