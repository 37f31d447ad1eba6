/*
 * Finds the city nearest to a WGS-84 position and returns it as the region.
 */
import { distanceKm } from '#/platform/location/distance';
import { LocationService } from '#/proto/gen/location_pb';
import { implement } from '../rpc.ts';
import { describeCities } from './config.ts';

/** Positions further away from all cities belong to no region. */
const maxCityDistanceKm = 120;

export const locationMethods = implement(LocationService, {
  getRegionByLocation({ locationWgs84 }) {
    if (!locationWgs84) return {};
    const [nearest] = describeCities()
      .map((city) => ({ city, distance: distanceKm(locationWgs84, city.locationWgs84) }))
      .sort((first, second) => first.distance - second.distance);
    // The limit is exclusive: a city at 119.9 km is returned, one at exactly 120 km isn't. Without
    // any cities, nearest is undefined and so is the region.
    return { region: nearest && nearest.distance < maxCityDistanceKm ? nearest.city : undefined };
  },
});
