import { distanceKmText } from '#/platform/location/distance';
import type { Coordinates } from '#/platform/location/geoPoint';
import styles from './distanceLabel.module.css';
import { useCurrentLocation } from './useCurrentLocation';

interface DistanceLabelProps {
  /** In GCJ-02, like the position of the phone. Without it there is only the text. */
  place: Coordinates | undefined;
  text: string;
  className?: string;
}

/** A place's name, led by the way there once the app knows where the person is. */
export function DistanceLabel({ place, text, className = '' }: DistanceLabelProps) {
  const location = useCurrentLocation();
  const distance = place && location && `${distanceKmText(location, place)}km `;
  return (
    <span className={`${styles.label} ${className}`}>
      {distance}
      {text}
    </span>
  );
}
