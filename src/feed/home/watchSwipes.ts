const minSwipe = 60;

/** Calls `onSwipe` with 1 for a swipe to the left, and with -1 for one to the right. */
export function watchSwipes(element: HTMLElement, onSwipe: (step: 1 | -1) => void): () => void {
  let start: Touch | undefined;
  const stop = new AbortController();
  const options = { passive: true, signal: stop.signal };
  element.addEventListener(
    'touchstart',
    ({ touches }) => {
      start = touches.length === 1 ? touches[0] : undefined;
    },
    options,
  );
  element.addEventListener(
    'touchend',
    ({ changedTouches: [end] }) => {
      if (!start || !end) return;
      const right = end.clientX - start.clientX;
      const down = end.clientY - start.clientY;
      start = undefined;
      if (Math.abs(right) > Math.max(minSwipe, 2 * Math.abs(down))) onSwipe(right < 0 ? 1 : -1);
    },
    options,
  );
  return () => stop.abort();
}
