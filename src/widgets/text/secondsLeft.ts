const secondMs = 1000;

/**
 * Seconds until the deadline, the one that has begun counted in; never below 0. `undefined` while
 * there is no deadline, as before a page has loaded.
 */
export function countSecondsLeft(deadline: Date | undefined, now: number): number | undefined {
  const left = Number(deadline) - now;
  return Number.isNaN(left) ? undefined : Math.max(0, Math.ceil(left / secondMs));
}

/** How long the number stands that `countSecondsLeft` gives. */
export function msToNextSecond(deadline: Date, now: number): number {
  return (deadline.getTime() - now) % secondMs || secondMs;
}
