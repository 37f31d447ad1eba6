import { type RefCallback, useCallback, useRef, useState } from 'react';
import { findScroller } from './scroller';

/**
 * Whether the element that gets the ref has been scrolled away, but for the rest of it that a bar is
 * to cover.
 */
export function useIsScrolledPast(restHeight = 88): [RefCallback<HTMLElement>, boolean] {
  const [isPast, setIsPast] = useState(false);
  const observer = useRef<IntersectionObserver>(null);
  const watch = useCallback(
    (element: HTMLElement | null) => {
      observer.current?.disconnect();
      if (!element) return;
      observer.current = new IntersectionObserver(
        ([entry]) => {
          // A hidden tab has no size; what was measured holds until it is back.
          if (entry?.boundingClientRect.height) setIsPast(!entry.isIntersecting);
        },
        { root: findScroller(element), rootMargin: `-${restHeight}px 0px 0px` },
      );
      observer.current.observe(element);
    },
    [restHeight],
  );
  return [watch, isPast];
}
