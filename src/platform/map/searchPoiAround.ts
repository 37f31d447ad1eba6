import type { Coordinates } from '#/platform/location/geoPoint';
import { isPlace } from '#/proto/decodeMessage';
import { askMapHost, fromMapPosition, toMapPosition } from './mapHost';

/** A place by its name, in GCJ-02. */
export interface PickedPlace extends Coordinates {
  readonly uid: string;
  readonly name: string;
  readonly address: string;
}

/** The nearest first. Without a keyword these are the places around; with one, those that it names. */
export async function searchPoiAround(position: Coordinates, keyword = ''): Promise<PickedPlace[]> {
  const [longitude, latitude] = toMapPosition(position).map(String) as [string, string];
  const answers = await askMapHost<PlaceAnswer[]>('places', { longitude, latitude, keyword });
  return answers.map(parsePickedPlace).filter(isPlace);
}

interface PlaceAnswer {
  uid: string;
  name?: string;
  address?: string;
  /** Some hosts write numbers as texts. */
  latitude: number | string;
  longitude: number | string;
}

function parsePickedPlace({ uid, name = '', address = '', ...position }: PlaceAnswer): PickedPlace {
  const lat = Number(position.latitude);
  const lng = Number(position.longitude);
  const { latitude, longitude } = fromMapPosition({ lat, lng });
  return { uid, name, address, latitude, longitude };
}
