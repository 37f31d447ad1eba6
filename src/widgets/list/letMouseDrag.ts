import { chooseStop } from './chooseStop';

/** Points after which it shows where the mouse is going. */
const slop = 6;
/** A mouse that stands still this long before it lets go doesn't flick. */
const restMs = 100;

interface Drag {
  x: number;
  y: number;
  left: number;
  /** Points per millisecond in the direction of the content. */
  speed: number;
  time: number;
  isOn: boolean;
}

/**
 * Lets the mouse drag a scroller with stops sideways, as a finger does by itself. Where one stands
 * in another, the inner one moves for as long as it has somewhere to go.
 */
export function letMouseDrag(scroller: HTMLElement): () => void {
  let drag: Drag | undefined;
  let destination = 0;

  function press({ pointerType, button, clientX: x, clientY: y, timeStamp: time }: PointerEvent) {
    if (pointerType !== 'mouse' || button !== 0) return;
    drag = { x, y, left: scroller.scrollLeft, speed: 0, time, isOn: false };
  }

  function move(event: PointerEvent) {
    if (!drag) return;
    const way = drag.x - event.clientX;
    if (!drag.isOn) {
      const down = Math.abs(event.clientY - drag.y);
      if (Math.max(Math.abs(way), down) < slop) return;
      const isTaken = event.defaultPrevented || event.buttons === 0;
      if (isTaken || Math.abs(way) < down || !canScroll(scroller, way)) {
        drag = undefined;
        return;
      }
      drag.isOn = true;
      // From now on nothing beneath the mouse gets its click.
      scroller.setPointerCapture(event.pointerId);
      scroller.style.scrollSnapType = 'none';
      getSelection()?.removeAllRanges();
    }
    event.preventDefault();
    const before = scroller.scrollLeft;
    scroller.scrollLeft = drag.left + way;
    drag.speed = (scroller.scrollLeft - before) / Math.max(1, event.timeStamp - drag.time);
    drag.time = event.timeStamp;
  }

  function release({ timeStamp }: PointerEvent) {
    const isOn = drag?.isOn;
    const speed = drag && timeStamp - drag.time < restMs ? drag.speed : 0;
    drag = undefined;
    if (!isOn) return;
    const { scrollLeft, scrollWidth, clientWidth } = scroller;
    const distance = Math.min(clientWidth, scrollWidth - clientWidth);
    destination = chooseStop(scrollLeft, speed, distance);
    scroller.scrollTo({ left: destination, behavior: 'smooth' });
    snapAgain();
  }

  /** Earlier, the browser would take the content to a stop of its own choice. */
  function snapAgain() {
    const hasArrived = Math.abs(scroller.scrollLeft - destination) < 1;
    if (!drag?.isOn && hasArrived) scroller.style.removeProperty('scroll-snap-type');
  }

  const stop = new AbortController();
  const { signal } = stop;
  scroller.addEventListener('pointerdown', press, { signal });
  scroller.addEventListener('pointermove', move, { signal });
  scroller.addEventListener('pointerup', release, { signal });
  scroller.addEventListener('pointercancel', release, { signal });
  scroller.addEventListener('scrollend', snapAgain, { signal });
  // Pictures and links would be carried off.
  scroller.addEventListener('dragstart', (event) => event.preventDefault(), { signal });
  return () => stop.abort();
}

function canScroll({ scrollLeft, scrollWidth, clientWidth }: HTMLElement, way: number): boolean {
  return way < 0 ? scrollLeft > 0 : scrollLeft < scrollWidth - clientWidth;
}
