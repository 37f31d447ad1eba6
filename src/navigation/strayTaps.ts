import type { MouseEvent } from 'react';

interface Tap {
  control: Element;
  x: number;
  y: number;
  /** The time of the click, or the end of its action if that is later. */
  time: number;
}

/** A second tap at the same place within this time was meant for what the first one hit. */
const maxPauseMs = 800;
const maxDistancePx = 30;

let lastTap: Tap | undefined;

/**
 * True for the second tap of a double tap if the first one has closed a dialog, removed a row or opened a page: another
 * control is under the finger now. Rows need stable keys, because a reused element counts as the same row.
 */
export function isStrayTap({ target, detail, nativeEvent }: MouseEvent): boolean {
  // Keyboards and screen readers click without a finger.
  if (detail === 0) return false;
  const { clientX: x, clientY: y, timeStamp: time } = nativeEvent;
  const control = (target as Element).closest('button, a, label, [role]') ?? (target as Element);
  const tap = { control, x, y, time };
  if (lastTap && isRepeated(lastTap, tap, nativeEvent as PointerEvent)) return true;
  lastTap = tap;
  return false;
}

function isRepeated(first: Tap, second: Tap, { detail, pointerType }: PointerEvent): boolean {
  const isGone = !first.control.isConnected;
  // The browser counts fast taps, and the clicks of a mouse as its user has set it.
  if (detail > 1) return isGone || first.control.closest('[inert]') !== null;
  if (!isGone || pointerType === 'mouse') return false;
  // Users leave several pages with quick taps.
  if (isBackButton(first.control) && isBackButton(second.control)) return false;
  const distance = Math.hypot(second.x - first.x, second.y - first.y);
  return distance < maxDistancePx && second.time - first.time < maxPauseMs;
}

const isBackButton = (control: Element): boolean => control.matches('[data-back]');

/** Call it when an action begins, and the returned function when it has ended: its row goes away only then. */
export function extendTap(): () => void {
  const tap = lastTap;
  return () => {
    if (tap) tap.time = performance.now();
  };
}
