import { wgs84ToGcj02 } from '#/platform/location/datum';
import type { GeoPoint } from '#/platform/location/geoPoint';
import { isPlace } from '#/proto/decodeMessage';

/**
 * The one reader of tracks, wherever they come from: the backend, a downloaded route, a recorded walk.
 * They are in WGS-84, and the app's maps in GCJ-02. Empty when the bytes tell no track.
 */
export function decodeTrack(trackJson: Uint8Array): GeoPoint[] {
  if (trackJson.length === 0) return [];
  try {
    const places: unknown = JSON.parse(new TextDecoder().decode(trackJson));
    return Array.isArray(places) ? places.flatMap(readPlace) : [];
  } catch (error) {
    console.debug('unreadable track:', error);
    return [];
  }
}

/** Some tracks have their numbers as texts. */
function readPlace(place: { lat?: unknown; lng?: unknown } | null): GeoPoint[] {
  const latitude = Number.parseFloat(String(place?.lat));
  const longitude = Number.parseFloat(String(place?.lng));
  const position = { latitude, longitude };
  return isPlace(position) ? [wgs84ToGcj02(position)] : [];
}
