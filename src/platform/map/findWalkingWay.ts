import type { Coordinates, GeoPoint } from '#/platform/location/geoPoint';
import { isPlace } from '#/proto/decodeMessage';
import { askMapHost, fromMapPosition, toMapPosition } from './mapHost';

/** Along streets and paths. It has no points where none leads. */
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

/** Latitude first. */
const writePosition = (position: Coordinates) => toMapPosition(position).toReversed().join();
