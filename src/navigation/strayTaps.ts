import type { FormEvent, MouseEvent } from 'react';

interface Tap {
  control: Element;
  x: number;
  y: number;
  /** The time of the click. Later if its action or the new page took time: people see the result only then. */
  time: number;
  /** True after an action that took time. */
  isSlow: boolean;
}

/** A tap after the first one has put another control under the finger. */
export interface SecondTap {
  pauseMs: number;
  distancePx: number;
  /** The browser's own count of fast taps at one place. */
  count: number;
  isByMouse: boolean;
  /** True if people need time to notice the new control: it came late, or asks something. */
  isSurprise: boolean;
}

const doubleTapMs = 300;
const surpriseMs = 800;
const maxDistancePx = 30;
/** An action that ends sooner seems to happen at once. */
const minWaitMs = 100;
const inFront = '[data-page]:not([inert]) *';

let lastTap: Tap | undefined;

/**
 * True for the second tap of a double tap if the first one has put another control under the finger. Rows need stable
 * keys: an element that is reused for the next row counts as the same control.
 */
export function isStrayTap(event: MouseEvent): boolean {
  const { target, currentTarget: page, detail: count, nativeEvent } = event;
  // Keyboards and screen readers click without a finger.
  if (count === 0) return false;
  const { clientX: x, clientY: y, timeStamp: time } = nativeEvent;
  const first = lastTap;
  const isStray =
    first !== undefined &&
    !first.control.contains(document.elementFromPoint(first.x, first.y)) &&
    isMeantForFirst({
      pauseMs: time - first.time,
      distancePx: Math.hypot(x - first.x, y - first.y),
      count,
      isByMouse: (nativeEvent as PointerEvent).pointerType === 'mouse',
      isSurprise: first.isSlow || page.querySelector('[role="alertdialog"]') !== null,
    });
  const control = (target as Element).closest('button, a, label, [role]') ?? (target as Element);
  if (!isStray) lastTap = { control, x, y, time, isSlow: false };
  return isStray;
}

export function isMeantForFirst(second: SecondTap): boolean {
  const { pauseMs, distancePx, count, isByMouse, isSurprise } = second;
  // A mouse counts its double clicks as the user has set it.
  if (isByMouse) return count > 1;
  return distancePx < maxDistancePx && pauseMs < (isSurprise ? surpriseMs : doubleTapMs);
}

/** After typing, a tap is a new one: two short messages can be sent within the pause. */
export function noteInput({ nativeEvent }: FormEvent): void {
  // The taps on boxes are input, too, but without this type.
  if (nativeEvent instanceof InputEvent) lastTap = undefined;
}

/**
 * Call it when an action begins, and the returned function when it has ended. A page that the action has opened keeps its
 * own last tap.
 */
export function extendTap(): () => void {
  const control = lastTap?.control;
  const startTime = performance.now();
  return () => {
    // The end may also move a control that was tapped meanwhile, for instance in the next row.
    if (!lastTap || (lastTap.control !== control && !lastTap.control.matches(inFront))) return;
    lastTap.isSlow = performance.now() - startTime > minWaitMs;
    renewTap();
  };
}

/**
 * Call it when a page or a question appears: the user may have waited for it. They see it only when it is drawn, which may
 * take a busy phone a second.
 */
export function renewTap(): void {
  const tap = lastTap;
  if (!tap) return;
  tap.time = Number.POSITIVE_INFINITY;
  requestAnimationFrame(() =>
    setTimeout(() => {
      tap.time = performance.now();
    }),
  );
}
