import type { RefreshIndicator } from './RefreshIndicator';

/** The content follows the finger half as far, like a spring. */
const resistance = 2;

/**
 * Turns touches into pulls: one finger that moves down while nothing under it is scrolled. Only
 * there does the browser have to wait for an answer before it scrolls; further down, lists scroll
 * without asking, however busy the page is.
 */
export function watchPulls(container: HTMLElement, indicator: RefreshIndicator): () => void {
  let origin: { x: number; y: number } | undefined;

  function expectPulls(isExpected: boolean): void {
    if (isExpected) container.addEventListener('touchmove', move, { passive: false });
    else container.removeEventListener('touchmove', move);
  }

  function start({ touches: [touch, second], target }: TouchEvent): void {
    // A pull goes on with the finger that began it.
    if (second && indicator.isPulling) return;
    // What is touched hears of the end even when a load has meanwhile put something else there.
    target?.addEventListener('touchend', end);
    target?.addEventListener('touchcancel', end);
    const isPossible = isScrolledToTop(target as Element, container);
    origin = touch && !second && isPossible ? { x: touch.clientX, y: touch.clientY } : undefined;
    expectPulls(isPossible);
  }

  function move(event: TouchEvent): void {
    const [touch] = event.touches;
    if (!origin || !touch || event.defaultPrevented) return;
    const down = touch.clientY - origin.y;

    if (!indicator.isPulling) {
      if (down > Math.abs(touch.clientX - origin.x)) indicator.startPull();
      // Where the finger is now, not where it came down: the content doesn't jump after it.
      origin = indicator.isPulling ? { x: touch.clientX, y: touch.clientY } : undefined;
    } else if (down < 0) {
      origin = undefined;
      indicator.cancelPull();
    } else {
      indicator.pullTo(down / resistance);
    }
    if (origin && event.cancelable) event.preventDefault();
  }

  function end(): void {
    if (origin) indicator.release();
    origin = undefined;
  }

  function scroll({ target }: Event): void {
    const isAtTop = (target as Element).scrollTop <= 0;
    expectPulls(isAtTop);
    if (!isAtTop) indicator.giveWay();
  }

  expectPulls(true);
  const whenScrolled = { capture: true, passive: true };
  container.addEventListener('scroll', scroll, whenScrolled);
  container.addEventListener('touchstart', start, { passive: true });
  return () => {
    expectPulls(false);
    container.removeEventListener('scroll', scroll, whenScrolled);
    container.removeEventListener('touchstart', start);
  };
}

function isScrolledToTop(target: Element, container: HTMLElement): boolean {
  for (let node: Element | null = target; node && node !== container; node = node.parentElement) {
    if (node.scrollTop > 0) return false;
  }
  return true;
}
