/** In screens. A longer distance starts with a jump: nobody can follow it anyway. */
const maxScreens = 2;
const runs = new WeakMap<HTMLElement, AbortController>();

/** Resolves at the end, on a touch, or when another scroll begins. */
export function scrollSmoothly(
  scroller: HTMLElement,
  top: number,
  durationMs: number,
): Promise<void> {
  runs.get(scroller)?.abort();
  const end = Math.min(top, scroller.scrollHeight - scroller.clientHeight);
  const reach = scroller.clientHeight * maxScreens;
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
