/** A panel that is dragged so far from where it rested goes on to its other height. */
const dragReach = 120;

/**
 * Whether a panel that is let go expands. `missing` is how many points it is short of its full height, `risen` how
 * many it has come up from its lower one in this drag.
 */
export function shouldExpand(missing: number, flick?: 'up' | 'down', risen = 0): boolean {
  return flick ? flick === 'up' : missing < dragReach || risen > dragReach;
}
