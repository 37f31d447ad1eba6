import type { FormEvent, MouseEvent } from 'react';

interface Tap {
  control: Element;
  x: number;
  y: number;
  /** The time of the click, or the end of its action if that is later. */
  time: number;
}

export interface SecondTap {
  /** The control that the first tap hit: a dialog closes, a row goes away, a new page covers its opener. */
  firstControl: 'present' | 'covered' | 'gone';
  pauseMs: number;
  distancePx: number;
  /** The browser's own count of fast taps at one place. */
  count: number;
  isByMouse: boolean;
  isBackAgain: boolean;
  /** True on a dialog that asks something. */
  isOnQuestion: boolean;
}

const maxPauseMs = 800;
/** Android counts two taps within this time as a double tap. An iPhone counts each as the first. */
const doubleTapMs = 300;
const maxDistancePx = 30;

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
  const control = (target as Element).closest('button, a, label, [role]') ?? (target as Element);
  const first = lastTap;
  const isStray =
    first !== undefined &&
    isMeantForFirst({
      firstControl: findState(first.control),
      pauseMs: time - first.time,
      distancePx: Math.hypot(x - first.x, y - first.y),
      count,
      isByMouse: (nativeEvent as PointerEvent).pointerType === 'mouse',
      isBackAgain: isBackButton(first.control) && isBackButton(control),
      isOnQuestion: page.querySelector('[role="alertdialog"]') !== null,
    });
  if (!isStray) lastTap = { control, x, y, time };
  return isStray;
}

export function isMeantForFirst(second: SecondTap): boolean {
  const { firstControl, pauseMs, distancePx, count, isByMouse, isBackAgain, isOnQuestion } = second;
  if (firstControl === 'present') return false;
  const isNear = distancePx < maxDistancePx;
  if (count > 1 || (!isByMouse && isNear && pauseMs < doubleTapMs)) return true;
  // Users know what a page shows before it has opened, but must read a question. They leave several pages with quick
  // taps. A mouse counts its double clicks as the user has set it.
  if ((firstControl === 'covered' && !isOnQuestion) || isBackAgain || isByMouse) return false;
  return isNear && pauseMs < maxPauseMs;
}

function findState(control: Element): SecondTap['firstControl'] {
  if (!control.isConnected) return 'gone';
  return control.closest('[inert]') ? 'covered' : 'present';
}

const isBackButton = (control: Element): boolean => control.matches('[data-back]');

/** After typing, a tap is a new one: two short messages can be sent within the pause. */
export function noteInput({ nativeEvent }: FormEvent): void {
  // The taps on boxes are input, too, but without this type.
  if (nativeEvent instanceof InputEvent) lastTap = undefined;
}

/** Call it when an action begins, and the returned function when it has ended: its row goes away only then. */
export function extendTap(): () => void {
  const tap = lastTap;
  return () => {
    if (tap) tap.time = performance.now();
  };
}
