import { type RefCallback, useCallback, useRef, useState } from 'react';
import { findScroller } from './scroller';

/** True when at most `restHeight` of the element with the ref is visible: the height that an app bar covers. */
export function useIsScrolledPast(restHeight = 88): [RefCallback<HTMLElement>, boolean] {
  const [isPast, setIsPast] = useState(false);
  const observer = useRef<IntersectionObserver>(null);
  const watch = useCallback(
    (element: HTMLElement | null) => {
      observer.current?.disconnect();
      if (!element) return;
      observer.current = new IntersectionObserver(
        ([entry]) => {
          // A hidden tab has no size. Keep the last result until it is visible again.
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
