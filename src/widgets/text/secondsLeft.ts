const secondMs = 1000;

/** The seconds until the deadline, rounded up and never negative; undefined without a deadline. */
export function countSecondsLeft(deadline: Date | undefined, now: number): number | undefined {
  const left = Number(deadline) - now;
  return Number.isNaN(left) ? undefined : Math.max(0, Math.ceil(left / secondMs));
}

/** Milliseconds until the result of `countSecondsLeft` changes. */
export function msToNextSecond(deadline: Date, now: number): number {
  return (deadline.getTime() - now) % secondMs || secondMs;
}
