import { chooseStop } from './chooseStop';

/** In points. A shorter move is a click. */
const minDrag = 5;
/** In milliseconds. A mouse that rests this long before the release doesn't flick. */
const restMs = 100;
/** Smooth scrolling ends within this time in every browser. */
const maxGlideMs = 1000;

interface Point {
  clientX: number;
  clientY: number;
}

/**
 * Lets the mouse drag like a finger: sends touch events for it, and scrolls rows, pagers and wheels. Doesn't drag long
 * lists, which have the mouse wheel, nor text that can be selected.
 */
export function letMouseDrag(): void {
  document.addEventListener('pointerdown', (event) => {
    const { target, pointerType, button } = event;
    if (pointerType !== 'mouse' || button !== 0 || !(target instanceof Element)) return;
    if (!canBeDragged(target)) return;
    dispatchTouch(target, 'touchstart', event);
    followDrag(target, event);
  });
}

function followDrag(target: Element, start: PointerEvent): void {
  const release = new AbortController();
  const { signal } = release;
  let strip: DraggedStrip | undefined;
  let isDragging = false;

  function move(event: PointerEvent): void {
    const right = event.clientX - start.clientX;
    const down = event.clientY - start.clientY;
    const isFirst = !isDragging;
    isDragging ||= Math.max(Math.abs(right), Math.abs(down)) >= minDrag;
    if (!isDragging) return;
    const isTaken = dispatchTouch(target, 'touchmove', event);
    if (isFirst && !isTaken) {
      strip = Math.abs(right) > Math.abs(down) ? findRow(start, right) : findWheel(start);
    }
    strip?.follow(event);
  }

  function end(event: PointerEvent): void {
    release.abort();
    dispatchTouch(target, 'touchend', event);
    strip?.letGo(event);
    if (!isDragging) return;
    const preventClick = new AbortController();
    const options = { capture: true, signal: preventClick.signal };
    window.addEventListener('click', swallow, options);
    setTimeout(() => preventClick.abort());
  }

  document.addEventListener('pointermove', move, { signal });
  document.addEventListener('pointerup', end, { signal });
  document.addEventListener('pointercancel', end, { signal });
  document.addEventListener('selectstart', (event) => event.preventDefault(), { signal });
  document.addEventListener('dragstart', (event) => event.preventDefault(), { signal });
}

function swallow(event: Event): void {
  event.preventDefault();
  event.stopPropagation();
}

/** Returns true when a listener has called `preventDefault`: it handles the gesture itself. */
function dispatchTouch(target: Element, type: string, { clientX, clientY }: Point): boolean {
  const finger = { clientX, clientY, target };
  const event = new Event(type, { bubbles: true, cancelable: true });
  Object.assign(event, {
    touches: type === 'touchend' ? [] : [finger],
    changedTouches: [finger],
  });
  return !target.dispatchEvent(event);
}

/** Inputs, sortable tiles and elements with `touch-action: none` handle the mouse themselves. */
function canBeDragged(target: Element): boolean {
  if (target.closest('input, textarea, [aria-roledescription]')) return false;
  for (let element: Element | null = target; element; element = element.parentElement) {
    if (getComputedStyle(element).touchAction === 'none') return false;
  }
  const style = getComputedStyle(target);
  const userSelect = style.userSelect ?? style.webkitUserSelect;
  const hasText = [...target.childNodes].some((node) => node instanceof Text && node.data.trim());
  return userSelect === 'none' || !hasText;
}

/** In nested rows, the inner one scrolls until it reaches its end. */
function findRow(press: PointerEvent, right: number): DraggedStrip | undefined {
  return findStrip(press, 'Left', ({ scrollLeft, scrollWidth, clientWidth }, { overflowX }) => {
    const rest = right > 0 ? scrollLeft : scrollWidth - clientWidth - scrollLeft;
    return /auto|scroll/.test(overflowX) && rest >= 1;
  });
}

function findWheel(press: PointerEvent): DraggedStrip | undefined {
  return findStrip(press, 'Top', (_, { scrollSnapType }) => scrollSnapType.startsWith('y'));
}

type Side = 'Left' | 'Top';

function findStrip(
  press: PointerEvent,
  side: Side,
  canFollow: (element: Element, style: CSSStyleDeclaration) => boolean,
): DraggedStrip | undefined {
  let element = press.target as Element | null;
  while (element && !canFollow(element, getComputedStyle(element))) element = element.parentElement;
  return element ? new DraggedStrip(element as HTMLElement, side, press) : undefined;
}

class DraggedStrip {
  /** Begins at the press, since a quick drag has only one or two move events. */
  private last: { position: number; time: number };
  private speed = 0;

  constructor(
    private readonly element: HTMLElement,
    private readonly side: Side,
    press: PointerEvent,
  ) {
    this.last = this.locate(press);
  }

  follow(event: PointerEvent): void {
    const { last, element } = this;
    this.last = this.locate(event);
    const way = last.position - this.last.position;
    // With snapping on, the browser would undo each step.
    element.style.scrollSnapType = 'none';
    element[`scroll${this.side}`] += way;
    this.speed = way / Math.max(1, this.last.time - last.time);
  }

  letGo({ timeStamp }: PointerEvent): void {
    const { element, side, last } = this;
    const hasRested = timeStamp - last.time > restMs;
    const size = side === 'Left' ? element.clientWidth : element.clientHeight;
    const position = element[`scroll${side}`];
    const to = chooseStop(listStops(element, side), {
      position,
      speed: hasRested ? 0 : this.speed,
      maxGlide: size / 2,
    });
    const restoreSnap = () => element.style.removeProperty('scroll-snap-type');
    if ('onscrollend' in window) element.addEventListener('scrollend', restoreSnap, { once: true });
    else setTimeout(restoreSnap, maxGlideMs); // Safari before 26.2
    if (Math.abs(to - position) < 1) restoreSnap();
    else element.scrollTo({ [toKey(side)]: to, behavior: 'smooth' });
  }

  private locate({ clientX, clientY, timeStamp: time }: PointerEvent) {
    return { position: this.side === 'Left' ? clientX : clientY, time };
  }
}

/** The scroll positions of the snap points. */
function listStops(strip: HTMLElement, side: Side): number[] {
  const [end, size] =
    side === 'Left' ? (['Right', 'Width'] as const) : (['Bottom', 'Height'] as const);
  const edges = (element: Element) => {
    const box = element.getBoundingClientRect();
    return [box[toKey(side)], box[toKey(end)]] as const;
  };
  const [from, to] = edges(strip);
  const padding = Number.parseFloat(getComputedStyle(strip)[`scrollPadding${side}`]) || 0;
  const last = strip[`scroll${size}`] - strip[`client${size}`];
  return [...strip.children].flatMap((child) => {
    const [start, stop] = edges(child);
    const ways: Record<string, number> = {
      start: start - from - padding,
      center: (start + stop - from - to) / 2,
      end: stop - to,
    };
    const way = ways[getComputedStyle(child).scrollSnapAlign];
    return way === undefined ? [] : [Math.min(last, strip[`scroll${side}`] + way)];
  });
}

const toKey = <Name extends string>(name: Name) => name.toLowerCase() as Lowercase<Name>;
