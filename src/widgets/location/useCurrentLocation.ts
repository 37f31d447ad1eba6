/*
 * Starts with the position that the provider already holds, then replaces it with the cached one,
 * looked up once after mounting.
 */
import { useEffect, useState } from 'react';
import { type CurrentLocation, isEmptyCurrentLocation } from '#/platform/location/currentLocation';
import { locationProvider } from '#/platform/location/locationProvider';

/** The phone's position once it is known. Never asks for the permission. */
export function useCurrentLocation(): CurrentLocation | undefined {
  const [location, setLocation] = useState(locationProvider.currentLocation);
  useEffect(() => {
    // Cleared on unmounting, so that a late answer is dropped.
    let isShown = true;
    locationProvider.getCachedCurrentLocation().then((found) => isShown && setLocation(found));
    return () => {
      isShown = false;
    };
  }, []);
  // An empty position counts as unknown, so callers test only for undefined.
  return isEmptyCurrentLocation(location) ? undefined : location;
}
