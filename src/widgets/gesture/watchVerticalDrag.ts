/** Minimum speed of a flick, in pixels per millisecond. */
const flickSpeed = 0.5;
/** A finger that rested this long before it was lifted doesn't flick. */
const restMs = 100;

interface VerticalDragHandlers {
  /** Called once, when the direction of the finger is known. A positive distance means down. */
  canBegin: (distance: number, touched: EventTarget | null) => boolean;
  onMove: (distance: number) => void;
  onEnd: (distance: number, flick: 'up' | 'down' | undefined) => void;
}

interface Drag {
  x: number;
  y: number;
  touched: EventTarget | null;
  /** Undefined until the direction of the finger is known. */
  isRunning?: boolean;
  distance: number;
  speed: number;
  time: number;
}

/** Follows a finger that drags the element up or down. Returns a function that removes the listeners. */
export function watchVerticalDrag(
  element: HTMLElement,
  { canBegin, onMove, onEnd }: VerticalDragHandlers,
): () => void {
  let drag: Drag | undefined;

  function start({ touches: [finger, second], target, timeStamp }: TouchEvent) {
    // A second finger doesn't interrupt a running drag.
    if (second && drag?.isRunning) return;
    drag =
      finger && !second
        ? {
            x: finger.clientX,
            y: finger.clientY,
            touched: target,
            distance: 0,
            speed: 0,
            time: timeStamp,
          }
        : undefined;
    // Listen on the touched node itself: it gets these events even after it was removed from the page.
    target?.addEventListener('touchend', end, { signal });
    target?.addEventListener('touchcancel', end, { signal });
  }

  function move(event: TouchEvent) {
    const [finger] = event.touches;
    if (!drag || !finger) return;
    const distance = finger.clientY - drag.y;
    drag.isRunning ??=
      // Pull-to-refresh inside the element has already taken this touch.
      !event.defaultPrevented &&
      Math.abs(distance) > Math.abs(finger.clientX - drag.x) &&
      canBegin(distance, drag.touched);
    if (!drag.isRunning) return;
    event.preventDefault();
    drag.speed = (distance - drag.distance) / Math.max(1, event.timeStamp - drag.time);
    drag.distance = distance;
    drag.time = event.timeStamp;
    onMove(distance);
  }

  function end({ timeStamp }: Event) {
    if (!drag?.isRunning) return;
    const { distance, speed, time } = drag;
    drag = undefined;
    const isFlick = Math.abs(speed) > flickSpeed && timeStamp - time <= restMs;
    onEnd(distance, isFlick ? (speed > 0 ? 'down' : 'up') : undefined);
  }

  const abort = new AbortController();
  const { signal } = abort;
  element.addEventListener('touchstart', start, { passive: true, signal });
  element.addEventListener('touchmove', move, { passive: false, signal });
  return () => abort.abort();
}

/** The scrollable elements between the touched element and the container. */
export function findScrollableAncestors(
  touched: EventTarget | null,
  container: Element,
): Element[] {
  const scrollers: Element[] = [];
  let element = touched instanceof Element ? touched : null;
  while (element && element !== container) {
    const canScroll = /auto|scroll/.test(getComputedStyle(element).overflowY);
    if (canScroll && element.scrollHeight > element.clientHeight) scrollers.push(element);
    element = element.parentElement;
  }
  return scrollers;
}
