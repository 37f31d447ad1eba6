/** Points per millisecond. A faster release is a flick. */
const flickSpeed = 0.5;
/** In milliseconds. After the release, the content glides as far as it would move in this time. */
const glideTime = 150;

interface Release {
  position: number;
  speed: number;
  maxGlide: number;
}

/** The snap position after a drag: the nearest one, or after a flick the nearest one in its direction. */
export function chooseStop(
  stops: readonly number[],
  { position, speed, maxGlide }: Release,
): number {
  const glide = Math.max(-maxGlide, Math.min(maxGlide, speed * glideTime));
  const distance = (stop: number) => Math.abs(stop - position - glide);
  const ahead = stops.filter((stop) => (stop - position) * speed > 0);
  const isFlick = Math.abs(speed) > flickSpeed && ahead.length > 0;
  const [nearest = position + glide] = (isFlick ? ahead : stops).toSorted(
    (a, b) => distance(a) - distance(b),
  );
  return nearest;
}
