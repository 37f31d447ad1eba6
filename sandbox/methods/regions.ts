import { LocationService } from '#/proto/gen/location_pb';
import type { LatLng } from '#/proto/gen/types_pb';
import { implement } from '../rpc.ts';
import { describeCities } from './config.ts';

/** Who is farther than this from every city is in none of them. */
const widestCity = 120;

export function distanceInKilometres(
  from: Pick<LatLng, 'latitude' | 'longitude'>,
  to: Pick<LatLng, 'latitude' | 'longitude'>,
): number {
  const radians = (degrees: number) => (degrees * Math.PI) / 180;
  const north = radians(to.latitude - from.latitude);
  const east =
    radians(to.longitude - from.longitude) * Math.cos(radians((from.latitude + to.latitude) / 2));
  return 6371 * Math.hypot(north, east);
}

export const locationMethods = implement(LocationService, {
  getRegionByLocation({ locationWgs84 }) {
    if (!locationWgs84) return {};
    const [nearest] = describeCities()
      .map((city) => ({ city, distance: distanceInKilometres(locationWgs84, city.locationWgs84) }))
      .sort((first, second) => first.distance - second.distance);
    return { region: nearest && nearest.distance < widestCity ? nearest.city : undefined };
  },
});
