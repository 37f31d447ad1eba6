/** Points per millisecond from which letting go counts as a flick. */
const flickSpeed = 0.5;
/** A finger that has rested this long before it is lifted flicks nothing. */
const restMs = 100;

interface VerticalDragHandlers {
  /** Asked once the finger has shown where it goes; a positive distance leads down. */
  canBegin: (distance: number, touched: EventTarget | null) => boolean;
  onMove: (distance: number) => void;
  onEnd: (distance: number, flick: 'up' | 'down' | undefined) => void;
}

interface Drag {
  x: number;
  y: number;
  touched: EventTarget | null;
  /** Unknown until the finger has shown where it goes. */
  isRunning?: boolean;
  distance: number;
  speed: number;
  time: number;
}

/** Follows a finger that moves the element up or down. Returns the way to stop watching. */
export function watchVerticalDrag(
  element: HTMLElement,
  { canBegin, onMove, onEnd }: VerticalDragHandlers,
): () => void {
  let drag: Drag | undefined;

  function start({ touches: [finger, second], target, timeStamp }: TouchEvent) {
    // The element goes on with the finger that began to move it.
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
    // What is touched hears of the end even when something else has taken its place meanwhile.
    target?.addEventListener('touchend', end, { signal });
    target?.addEventListener('touchcancel', end, { signal });
  }

  function move(event: TouchEvent) {
    const [finger] = event.touches;
    if (!drag || !finger) return;
    const distance = finger.clientY - drag.y;
    drag.isRunning ??=
      // A list in the element may have taken the finger, to be pulled.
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

/** What scrolls around the touched element, within the container. */
export function listScrollers(touched: EventTarget | null, container: Element): Element[] {
  const scrollers: Element[] = [];
  let element = touched instanceof Element ? touched : null;
  while (element && element !== container) {
    const canScroll = /auto|scroll/.test(getComputedStyle(element).overflowY);
    if (canScroll && element.scrollHeight > element.clientHeight) scrollers.push(element);
    element = element.parentElement;
  }
  return scrollers;
}
