import { gcj02ToWgs84, wgs84ToGcj02 } from '#/platform/location/datum';
import { type Coordinates, GeoPoint } from '#/platform/location/geoPoint';

const env: Record<string, string | undefined> = import.meta.env;

/** Set these values when the app is built. */
const settings = {
  /** Ends with "/". If empty, the map is on the app's own server. */
  url: env.VITE_MAP_URL ?? '',
  /** The datum of the tiles: "gcj02", or "wgs84" as on most hosts. */
  datum: env.VITE_MAP_DATUM ?? 'gcj02',
};

export const getMapUrl = () => settings.url || `${location.origin}/map/`;

const requestTimeoutMs = 10_000;

/** Calls the map service. Convert positions with `toMapPosition` and `fromMapPosition`. */
export async function askMapHost<T>(subject: string, question: Record<string, string>): Promise<T> {
  const response = await fetch(`${getMapUrl()}${subject}?${new URLSearchParams(question)}`, {
    signal: AbortSignal.timeout(requestTimeoutMs),
  });
  if (!response.ok) throw new Error(`map/${subject} answered ${response.status}`);
  return response.json();
}

const isWorldsDatum = settings.datum === 'wgs84';

/** Converts a position of the app, in GCJ-02, to the datum of the tiles. */
export function toMapPosition(point: Coordinates): [longitude: number, latitude: number] {
  const { longitude, latitude } = isWorldsDatum
    ? gcj02ToWgs84(point)
    : new GeoPoint(point.latitude, point.longitude);
  return [longitude, latitude];
}

export function fromMapPosition({ lng, lat }: { lng: number; lat: number }): GeoPoint {
  const point = new GeoPoint(lat, lng);
  return isWorldsDatum ? wgs84ToGcj02(point) : point;
}
