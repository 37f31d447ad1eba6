/** Both borders are included. */
type GeoBox = readonly [west: number, east: number, south: number, north: number];

/**
 * The boxes touch or overlap at their edges, such as latitude 29.5297, so no gap lies between
 * neighbours.
 */
const chinaInclusionBoxes: readonly GeoBox[] = [
  [79.4462, 96.33, 42.8899, 49.2204],
  [109.6872, 135.0002, 39.3742, 54.1415],
  [73.1246, 124.143255, 29.5297, 42.8899],
  [82.9684, 97.0352, 26.7186, 29.5297],
  [97.0253, 124.367395, 20.414096, 29.5297],
  [107.975793, 111.744104, 17.871542, 20.414096],
];

/**
 * These cut neighbouring areas out of the boxes above and win where both contain a point.
 */
const chinaExclusionBoxes: readonly GeoBox[] = [
  [119.921265, 122.497559, 21.785006, 25.398623],
  [101.8652, 106.665, 20.0988, 22.284],
  [106.4525, 108.051, 20.4878, 21.5422],
  [109.0323, 119.127, 50.3257, 55.8175],
  [127.4568, 137.0227, 49.5574, 55.8175],
  [131.2662, 137.0227, 42.5692, 44.8922],
  [73.1246, 77.948114, 29.5297, 35.398637],
];

/** Roughly the mainland, where maps are drawn in GCJ-02. */
export function isInsideChina(longitude: number, latitude: number): boolean {
  const contains = ([west, east, south, north]: GeoBox) =>
    west <= longitude && longitude <= east && south <= latitude && latitude <= north;
  // Taipei at 121.5, 25.0 lies in the fifth inclusion box, but also in the first exclusion box, so
  // the result is false.
  return chinaInclusionBoxes.some(contains) && !chinaExclusionBoxes.some(contains);
}
