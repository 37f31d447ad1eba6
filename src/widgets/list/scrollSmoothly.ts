/** Longer ways begin this many screens from their end: nobody can follow them anyway. */
const longestWay = 2;
const runs = new WeakMap<HTMLElement, AbortController>();

/** Resolves when it is there, when the person has taken over, or when another scroll has begun. */
export function scrollSmoothly(
  scroller: HTMLElement,
  top: number,
  durationMs: number,
): Promise<void> {
  runs.get(scroller)?.abort();
  const end = Math.min(top, scroller.scrollHeight - scroller.clientHeight);
  const reach = scroller.clientHeight * longestWay;
  const from = Math.min(Math.max(scroller.scrollTop, end - reach), end + reach);
  if (from === end) return Promise.resolve();

  const run = new AbortController();
  const { signal } = run;
  runs.set(scroller, run);
  scroller.addEventListener('touchstart', () => run.abort(), { passive: true, signal });
  return new Promise((resolve) => {
    signal.addEventListener('abort', () => resolve());
    const begin = performance.now();
    requestAnimationFrame(function step(now) {
      if (signal.aborted) return;
      const rest = Math.max(0, 1 - Math.max(0, now - begin) / durationMs);
      scroller.scrollTop = end + (from - end) * rest ** 3;
      if (rest > 0) requestAnimationFrame(step);
      else run.abort();
    });
  });
}
