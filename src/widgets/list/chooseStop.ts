/** Points per millisecond from which letting go counts as a flick. */
const flickSpeed = 0.5;

/** Where a drag comes to rest: a flick reaches the next stop in its direction, all else the nearest. */
export function chooseStop(position: number, speed: number, distance: number): number {
  const place = position / distance;
  if (speed > flickSpeed) return Math.ceil(place) * distance;
  if (speed < -flickSpeed) return Math.floor(place) * distance;
  return Math.round(place) * distance;
}
