import { wgs84ToGcj02 } from '#/platform/location/datum';
import type { GeoPoint } from '#/platform/location/geoPoint';
import { isPlace } from '#/proto/decodeMessage';

/**
 * Decodes all tracks: from the backend, from downloaded routes and from recorded workouts. Converts them from WGS-84 to
 * GCJ-02. Returns an empty track for invalid data.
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

/** Some tracks contain their numbers as text. */
function readPlace(place: { lat?: unknown; lng?: unknown } | null): GeoPoint[] {
  const latitude = Number.parseFloat(String(place?.lat));
  const longitude = Number.parseFloat(String(place?.lng));
  const position = { latitude, longitude };
  return isPlace(position) ? [wgs84ToGcj02(position)] : [];
}
