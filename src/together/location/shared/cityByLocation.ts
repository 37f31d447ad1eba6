import { locationClient } from '#/data/clients';
import { awaitWithRetryPolicy } from '#/data/retry';
import { isEmptyCurrentLocation } from '#/platform/location/currentLocation';
import { toWgs84Message } from '#/platform/location/datum';
import type { Coordinates } from '#/platform/location/geoPoint';
import type { City } from '#/services/cityAndTags';

/** The first start waits for the city, but works without it. */
const requestTimeoutMs = 5000;

/** Undefined without a position, after a failure, and far from all cities. */
export async function findCityByLocation(location: Coordinates): Promise<City | undefined> {
  if (isEmptyCurrentLocation(location)) return undefined;
  const request = {
    locationWgs84: toWgs84Message(location),
  };
  try {
    const { region } = await awaitWithRetryPolicy(
      () => locationClient().callGetRegionByLocation(request, { timeoutMs: requestTimeoutMs }),
      { strategy: 'numberOfRetries', intervalMs: 200 },
    );
    return region?.id ? region : undefined;
  } catch (error) {
    console.debug('no city found for the position:', error);
    return undefined;
  }
}
