import type { Coordinates } from '#/platform/location/geoPoint';
import { isPlace } from '#/proto/decodeMessage';
import { askMapHost, fromMapPosition, toMapPosition } from './mapHost';

/** A place with a name, in GCJ-02. */
export interface PickedPlace extends Coordinates {
  readonly uid: string;
  readonly name: string;
  readonly address: string;
}

/** Finds places near the position, or places that match the keyword. The nearest come first. */
export async function searchPoiAround(position: Coordinates, keyword = ''): Promise<PickedPlace[]> {
  const [longitude, latitude] = toMapPosition(position).map(String) as [string, string];
  const answers = await askMapHost<PlaceAnswer[]>('places', { longitude, latitude, keyword });
  return answers.map(parsePickedPlace).filter(isPlace);
}

interface PlaceAnswer {
  uid: string;
  name?: string;
  address?: string;
  /** Some hosts send numbers as text. */
  latitude: number | string;
  longitude: number | string;
}

function parsePickedPlace({ uid, name = '', address = '', ...position }: PlaceAnswer): PickedPlace {
  const lat = Number(position.latitude);
  const lng = Number(position.longitude);
  const { latitude, longitude } = fromMapPosition({ lat, lng });
  return { uid, name, address, latitude, longitude };
}
