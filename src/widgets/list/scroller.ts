import { type RefObject, useLayoutEffect, useRef, useState } from 'react';

/** The nearest ancestor that scrolls vertically. */
export function findScroller(element: Element): HTMLElement {
  let node = element.parentElement;
  while (node?.parentElement && !canScroll(node)) node = node.parentElement;
  return node ?? document.documentElement;
}

/** `data-scrolls` marks an element that scrolls only at times. */
const canScroll = (node: HTMLElement) =>
  'scrolls' in node.dataset || /auto|scroll/.test(getComputedStyle(node).overflowY);

/** The scrolling ancestor of a list, and the height of the content above the list in it. */
export function useScroller(list: RefObject<HTMLElement | null>) {
  const scroller = useRef<HTMLElement>(null);
  const [offset, setOffset] = useState(0);
  useLayoutEffect(() => {
    if (!list.current) return;
    scroller.current = findScroller(list.current);
    return watchOffset(list.current, scroller.current, setOffset);
  }, [list]);
  return { scroller, offset };
}

/** Measures when an element above changes its size, is added or removed. This is cheap, right after layout. */
function watchOffset(
  element: HTMLElement,
  scroller: HTMLElement,
  onChange: (offset: number) => void,
): () => void {
  const sizes = new ResizeObserver(() => {
    const distance = element.getBoundingClientRect().top - scroller.getBoundingClientRect().top;
    onChange(Math.round(distance + scroller.scrollTop));
  });
  const arrivals = new MutationObserver(watchSizes);

  function watchSizes(): void {
    sizes.disconnect();
    sizes.observe(element);
    for (const node of listAncestors(element, scroller)) {
      let above = node.previousElementSibling;
      for (; above; above = above.previousElementSibling) sizes.observe(above);
    }
  }

  watchSizes();
  for (const { parentElement } of listAncestors(element, scroller)) {
    if (parentElement) arrivals.observe(parentElement, { childList: true });
  }
  return () => {
    sizes.disconnect();
    arrivals.disconnect();
  };
}

/** The element and its ancestors below the scroller. */
function* listAncestors(element: HTMLElement, scroller: HTMLElement): Generator<HTMLElement> {
  let node: HTMLElement | null = element;
  for (; node && node !== scroller; node = node.parentElement) yield node;
}
