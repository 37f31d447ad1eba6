const longestSeriesMs = 1500;
const tapsOfSeries = 6;

/** One series for the whole app, wherever the taps go. */
let start = 0;
let count = 0;

export function isLastTapOfSeries(now: number): boolean {
  if (now - start > longestSeriesMs) {
    start = now;
    count = 0;
  }
  count += 1;
  if (count < tapsOfSeries) return false;
  start = 0;
  return true;
}
