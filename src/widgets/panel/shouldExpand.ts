/** A panel that is let go this close to its full height takes it. */
const expandingReach = 120;

/** Whether a panel that is let go expands; `missing` is how many points it is short of its full height. */
export function shouldExpand(missing: number, flick?: 'up' | 'down'): boolean {
  return flick ? flick === 'up' : missing < expandingReach;
}
