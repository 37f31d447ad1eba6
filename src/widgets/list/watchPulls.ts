import type { RefreshIndicator } from './RefreshIndicator';

/** The content moves half as far as the finger. */
const resistance = 2;

/**
 * Detects pulls: one finger moves down while everything under it is scrolled to the top. The blocking `touchmove`
 * listener exists only there. Elsewhere lists scroll without waiting for a busy page.
 */
export function watchPulls(container: HTMLElement, indicator: RefreshIndicator): () => void {
  let origin: { x: number; y: number } | undefined;

  function expectPulls(isExpected: boolean): void {
    if (isExpected) container.addEventListener('touchmove', move, { passive: false });
    else container.removeEventListener('touchmove', move);
  }

  function start({ touches: [touch, second], target }: TouchEvent): void {
    // A second finger doesn't interrupt a running pull.
    if (second && indicator.isPulling) return;
    // Listen on the touched node itself: it gets these events even after a load has removed it from the page.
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
      // Start from the current position of the finger, so that the content doesn't jump.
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
