const runningScrolls = new WeakMap<HTMLElement, number>();

/**
 * Scrolls within the given time, however long the way is. A further call goes on from where the
 * first one has come to, and a finger on the list ends it.
 */
export function animateScroll(scroller: HTMLElement, top: number, durationMs: number): void {
  stopScroll(scroller);
  const start = scroller.scrollTop;
  const end = Math.max(0, Math.min(top, scroller.scrollHeight - scroller.clientHeight));
  const startTime = performance.now();
  const isReduced = matchMedia('(prefers-reduced-motion: reduce)').matches;

  function step(): void {
    const elapsed = isReduced ? 1 : Math.min(1, (performance.now() - startTime) / durationMs);
    scroller.scrollTop = start + (end - start) * easeOut(elapsed);
    if (elapsed < 1) runningScrolls.set(scroller, requestAnimationFrame(step));
    else stopScroll(scroller);
  }
  scroller.addEventListener('touchstart', stopOnTouch, { passive: true });
  step();
}

function stopScroll(scroller: HTMLElement): void {
  cancelAnimationFrame(runningScrolls.get(scroller) ?? 0);
  runningScrolls.delete(scroller);
  scroller.removeEventListener('touchstart', stopOnTouch);
}

function stopOnTouch({ currentTarget }: Event): void {
  stopScroll(currentTarget as HTMLElement);
}

const easeOut = (time: number) => 1 - (1 - time) ** 3;
