import { gcj02ToWgs84, wgs84ToGcj02 } from '#/platform/location/datum';
import { type Coordinates, GeoPoint } from '#/platform/location/geoPoint';

const env: Record<string, string | undefined> = import.meta.env;

/** Each value can be set when the app is built. */
const settings = {
  /** Ends in "/". Empty: beside the app, on the server that the page came from. */
  url: env.VITE_MAP_URL ?? '',
  /** In which datum the tiles are drawn: "gcj02", or "wgs84" for those of most hosts. */
  datum: env.VITE_MAP_DATUM ?? 'gcj02',
};

export const getMapUrl = () => settings.url || `${location.origin}/map/`;

const longestSilenceMs = 10_000;

/** What the map's host knows beside its tiles. Positions go there and come back as the map counts them. */
export async function askMapHost<T>(subject: string, question: Record<string, string>): Promise<T> {
  const response = await fetch(`${getMapUrl()}${subject}?${new URLSearchParams(question)}`, {
    signal: AbortSignal.timeout(longestSilenceMs),
  });
  if (!response.ok) throw new Error(`map/${subject} answered ${response.status}`);
  return response.json();
}

const isWorldsDatum = settings.datum === 'wgs84';

/** The app's positions are in GCJ-02, and stand on the map where their street is drawn. */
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
