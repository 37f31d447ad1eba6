/** A drag of this many pixels moves the panel to its other height. */
const dragReach = 120;

/**
 * Whether a released panel expands. `missing` is its distance below the expanded position, `risen` the distance that
 * this drag has moved it up from the collapsed one.
 */
export function shouldExpand(missing: number, flick?: 'up' | 'down', risen = 0): boolean {
  return flick ? flick === 'up' : missing < dragReach || risen > dragReach;
}
