import type { MapViewController } from '#/platform/map/MapViewController';

/** Settles when the map is drawn or can't be, and at the latest after the given time. */
export function waitForLand(
  map: Pick<MapViewController, 'completions'>,
  longestMs: number,
): Promise<void> {
  return new Promise((resolve) => {
    const end = () => {
      stop();
      clearTimeout(timer);
      resolve();
    };
    const stop = map.completions.listen(end);
    const timer = setTimeout(end, longestMs);
  });
}
