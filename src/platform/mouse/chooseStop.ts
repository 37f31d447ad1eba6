/** Points per millisecond from which letting go counts as a flick. */
const flickSpeed = 0.5;
/** What is let go in motion glides on for as far as it would come in this time, in milliseconds. */
const glideTime = 150;

interface Release {
  position: number;
  speed: number;
  longestGlide: number;
}

/** Where a drag comes to rest: a flick at the next stop in its direction or beyond, all else at the nearest. */
export function chooseStop(
  stops: readonly number[],
  { position, speed, longestGlide }: Release,
): number {
  const glide = Math.max(-longestGlide, Math.min(longestGlide, speed * glideTime));
  const distance = (stop: number) => Math.abs(stop - position - glide);
  const ahead = stops.filter((stop) => (stop - position) * speed > 0);
  const isFlick = Math.abs(speed) > flickSpeed && ahead.length > 0;
  const [nearest = position + glide] = (isFlick ? ahead : stops).toSorted(
    (a, b) => distance(a) - distance(b),
  );
  return nearest;
}
