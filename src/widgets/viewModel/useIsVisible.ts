import { type RefObject, useEffect, useState } from 'react';
import { usePageInSight } from '#/navigation/pageHooks';

/** True while any part of the element is visible. Use it to stop animations that keep the phone drawing. */
export function useIsVisible(element: RefObject<Element | null>): boolean {
  const isPageInSight = usePageInSight();
  const [isOnScreen, setIsOnScreen] = useState(false);
  useEffect(() => {
    if (!element.current) return;
    const observer = new IntersectionObserver((changes) => {
      setIsOnScreen(changes.at(-1)?.isIntersecting === true);
    });
    observer.observe(element.current);
    return () => observer.disconnect();
  }, [element]);
  return isPageInSight && isOnScreen;
}
