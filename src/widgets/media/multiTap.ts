const maxSeriesMs = 1500;
const tapsOfSeries = 6;

/** Shared by the whole app: the taps may be on different elements. */
let start = 0;
let count = 0;

export function isLastTapOfSeries(now: number): boolean {
  if (now - start > maxSeriesMs) {
    start = now;
    count = 0;
  }
  count += 1;
  if (count < tapsOfSeries) return false;
  start = 0;
  return true;
}
