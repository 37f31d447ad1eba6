import type { Coordinates, GeoPoint } from '#/platform/location/geoPoint';
import { isPlace } from '#/proto/decodeMessage';
import { askMapHost, fromMapPosition, toMapPosition } from './mapHost';

/** A way along streets and paths. `points` is empty if there is none. */
export interface WalkingWay {
  points: GeoPoint[];
  metres: number;
}

export async function findWalkingWay(from: Coordinates, to: Coordinates): Promise<WalkingWay> {
  const { points, metres } = await askMapHost<{ points: Coordinates[]; metres: number }>('way', {
    from: writePosition(from),
    to: writePosition(to),
  });
  const toPoint = ({ latitude, longitude }: Coordinates) =>
    fromMapPosition({ lat: latitude, lng: longitude });
  return { points: points.map(toPoint).filter(isPlace), metres };
}

/** The service expects the latitude first. */
const writePosition = (position: Coordinates) => toMapPosition(position).toReversed().join();
