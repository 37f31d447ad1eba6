import type { Coordinates } from '#/platform/location/geoPoint';
import type { ScreenPoint } from '#/platform/map/mapEngine';

/** Converts a position to pixels of the world map at this zoom. Independent of the drawn map. */
export function toMapPixels({ latitude, longitude }: Coordinates, zoom: number): ScreenPoint {
  const size = 256 * 2 ** zoom;
  const angle = (latitude * Math.PI) / 180;
  const north = Math.log(Math.tan(angle) + 1 / Math.cos(angle)) / (2 * Math.PI);
  return { x: (longitude / 360) * size, y: -north * size };
}
