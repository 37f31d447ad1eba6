import { distanceKmText } from '#/platform/location/distance';
import type { Coordinates } from '#/platform/location/geoPoint';
import styles from './distanceLabel.module.css';
import { useCurrentLocation } from './useCurrentLocation';

interface DistanceLabelProps {
  /** In GCJ-02, like the phone's position. Without it only the text is shown. */
  place: Coordinates | undefined;
  text: string;
  className?: string;
}

/** The name of a place. The distance stands before it once the phone's position is known. */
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
