import { type RefObject, useEffect, useRef } from 'react';

/** Points per millisecond from which letting go counts as a flick. */
const flickSpeed = 0.5;

interface Drag {
  x: number;
  y: number;
  /** Unknown until the finger has shown where it goes. */
  isOnSheet?: boolean;
  distance: number;
  speed: number;
  time: number;
}

/**
 * Lets a finger pull the sheet down, and closes it when it is let go in a flick or more than half
 * the way. `--drag` tells the sheet's style how far it is pulled.
 */
export function useDragToClose(sheet: RefObject<HTMLElement | null>, close: () => void): void {
  const latestClose = useRef(close);
  useEffect(() => {
    latestClose.current = close;
  });

  useEffect(() => {
    const element = sheet.current;
    if (!element) return;
    let drag: Drag | undefined;

    function start({ touches: [finger, second], target, timeStamp }: TouchEvent) {
      // The sheet goes on with the finger that began to pull it.
      if (second && drag?.isOnSheet) return;
      const isFree = finger && !second && !isInsideScroller(target, element as HTMLElement);
      drag = isFree
        ? { x: finger.clientX, y: finger.clientY, distance: 0, speed: 0, time: timeStamp }
        : undefined;
      // What is touched hears of the end even when something else has taken its place meanwhile.
      target?.addEventListener('touchend', end, { signal });
      target?.addEventListener('touchcancel', end, { signal });
    }

    function move(event: TouchEvent) {
      const [finger] = event.touches;
      if (!drag || !finger) return;
      const distance = finger.clientY - drag.y;
      drag.isOnSheet ??= distance > Math.abs(finger.clientX - drag.x);
      if (!drag.isOnSheet) return;
      event.preventDefault();
      drag.speed = (distance - drag.distance) / Math.max(1, event.timeStamp - drag.time);
      drag.distance = distance;
      drag.time = event.timeStamp;
      element?.setAttribute('data-dragged', '');
      element?.style.setProperty('--drag', `${Math.max(0, distance)}px`);
    }

    function end({ timeStamp }: Event) {
      if (!drag?.isOnSheet || !element) return;
      const hasRested = timeStamp - drag.time > 100;
      const isFlick = drag.speed > flickSpeed && !hasRested;
      const isClosing = isFlick || drag.distance > element.offsetHeight / 2;
      drag = undefined;
      element.removeAttribute('data-dragged');
      if (isClosing) latestClose.current();
      else element.style.removeProperty('--drag');
    }

    const abort = new AbortController();
    const { signal } = abort;
    element.addEventListener('touchstart', start, { passive: true, signal });
    element.addEventListener('touchmove', move, { passive: false, signal });
    return () => abort.abort();
  }, [sheet]);
}

/** A finger on something that scrolls scrolls it, and leaves the sheet where it is. */
function isInsideScroller(target: EventTarget | null, sheet: HTMLElement): boolean {
  let element = target instanceof Element ? target : null;
  while (element && element !== sheet) {
    const canScroll = /auto|scroll/.test(getComputedStyle(element).overflowY);
    if (canScroll && element.scrollHeight > element.clientHeight) return true;
    element = element.parentElement;
  }
  return false;
}
