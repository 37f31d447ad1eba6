/** From here on a press is a drag and no click. */
const shortestDrag = 5;
/** What is let go in motion glides on for as far as it would come in this time, in milliseconds. */
const glideTime = 150;

interface Point {
  clientX: number;
  clientY: number;
}

/**
 * Lets the mouse do what a finger does: whoever listens to touches hears of its drags, and strips,
 * pages side by side and wheels follow it. Long lists have the mouse's own wheel, and text that can
 * be selected is selected.
 */
export function letMouseDrag(): void {
  document.addEventListener('pointerdown', (event) => {
    const { target, pointerType, button } = event;
    if (pointerType !== 'mouse' || button !== 0 || !(target instanceof Element)) return;
    if (!canBeDragged(target)) return;
    tellTouch(target, 'touchstart', event);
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
    isDragging ||= Math.max(Math.abs(right), Math.abs(down)) >= shortestDrag;
    if (!isDragging) return;
    const isTaken = tellTouch(target, 'touchmove', event);
    if (isFirst && !isTaken) {
      strip = findStrip(target, Math.abs(right) > Math.abs(down) ? 'Left' : 'Top');
    }
    strip?.follow(event);
  }

  function end(event: PointerEvent): void {
    release.abort();
    tellTouch(target, 'touchend', event);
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

/** Tells whether somebody has taken the touch for a gesture of their own. */
function tellTouch(target: Element, type: string, { clientX, clientY }: Point): boolean {
  const finger = { clientX, clientY, target };
  const event = new Event(type, { bubbles: true, cancelable: true });
  Object.assign(event, {
    touches: type === 'touchend' ? [] : [finger],
    changedTouches: [finger],
  });
  return !target.dispatchEvent(event);
}

/** Fields, tiles to be sorted and whatever else has gestures of its own know the mouse already. */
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

type Side = 'Left' | 'Top';

function findStrip(target: Element, side: Side): DraggedStrip | undefined {
  for (let element: Element | null = target; element; element = element.parentElement) {
    const { overflowX, scrollSnapType } = getComputedStyle(element);
    const canFollow =
      side === 'Left'
        ? /auto|scroll/.test(overflowX) && element.scrollWidth > element.clientWidth
        : scrollSnapType.startsWith('y');
    if (canFollow) return new DraggedStrip(element as HTMLElement, side);
  }
  return undefined;
}

class DraggedStrip {
  private last?: { position: number; time: number };
  private speed = 0;

  constructor(
    private readonly element: HTMLElement,
    private readonly side: Side,
  ) {}

  follow(event: PointerEvent): void {
    const position = this.side === 'Left' ? event.clientX : event.clientY;
    const { last, element } = this;
    this.last = { position, time: event.timeStamp };
    if (!last) return;
    // The browser would pull every step back to where the strip rests.
    element.style.scrollSnapType = 'none';
    element[`scroll${this.side}`] += last.position - position;
    this.speed = (last.position - position) / Math.max(1, event.timeStamp - last.time);
  }

  letGo({ timeStamp }: PointerEvent): void {
    const { element, side, last } = this;
    const hasRested = !last || timeStamp - last.time > 100;
    const size = side === 'Left' ? element.clientWidth : element.clientHeight;
    const way = hasRested ? 0 : this.speed * glideTime;
    const glide = Math.max(-size / 2, Math.min(size / 2, way));
    const from = element[`scroll${side}`];
    const to = findSnapPoint(element, side, from + glide);
    const restoreSnap = () => element.style.removeProperty('scroll-snap-type');
    element.addEventListener('scrollend', restoreSnap, { once: true });
    if (Math.abs(to - from) < 1) restoreSnap();
    else element.scrollTo({ [toKey(side)]: to, behavior: 'smooth' });
  }
}

/** Where the strip comes to rest near there. */
function findSnapPoint(strip: HTMLElement, side: Side, wanted: number): number {
  const end = side === 'Left' ? 'Right' : 'Bottom';
  const edges = (element: Element) => {
    const box = element.getBoundingClientRect();
    return [box[toKey(side)], box[toKey(end)]] as const;
  };
  const [from, to] = edges(strip);
  const padding = Number.parseFloat(getComputedStyle(strip)[`scrollPadding${side}`]) || 0;
  const points = [...strip.children].flatMap((child) => {
    const [start, stop] = edges(child);
    const align = getComputedStyle(child).scrollSnapAlign;
    if (align === 'none') return [];
    const way = align === 'center' ? (start + stop - from - to) / 2 : start - from - padding;
    return [strip[`scroll${side}`] + way];
  });
  const distance = (point: number) => Math.abs(point - wanted);
  return points.reduce(
    (best, point) => (distance(point) < distance(best) ? point : best),
    points[0] ?? wanted,
  );
}

const toKey = <Name extends string>(name: Name) => name.toLowerCase() as Lowercase<Name>;
