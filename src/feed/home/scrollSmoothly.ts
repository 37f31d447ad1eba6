/** Longer ways begin this many screens from their end: nobody can follow them anyway. */
const longestWay = 2;

/** Resolves when it is there, or when the person has taken over. */
export function scrollSmoothly(
  scroller: HTMLElement,
  top: number,
  durationMs: number,
): Promise<void> {
  const reach = scroller.clientHeight * longestWay;
  const from = Math.min(Math.max(scroller.scrollTop, top - reach), top + reach);
  if (from === top) return Promise.resolve();
  return new Promise((resolve) => {
    const begin = performance.now();
    let isInterrupted = false;
    const interrupt = () => {
      isInterrupted = true;
    };
    scroller.addEventListener('touchstart', interrupt, { once: true, passive: true });

    function step(now: number): void {
      const rest = Math.max(0, 1 - Math.max(0, now - begin) / durationMs);
      if (!isInterrupted) scroller.scrollTop = top + (from - top) * rest ** 3;
      if (rest > 0 && !isInterrupted) {
        requestAnimationFrame(step);
        return;
      }
      scroller.removeEventListener('touchstart', interrupt);
      resolve();
    }
    requestAnimationFrame(step);
  });
}
