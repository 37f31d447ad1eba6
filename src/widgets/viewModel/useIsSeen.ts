import { type RefObject, useEffect, useState } from 'react';
import { usePageInSight } from '#/navigation/pageHooks';

/** Whether any of the element is before the person's eyes: for what moves, and keeps the phone drawing. */
export function useIsSeen(element: RefObject<Element | null>): boolean {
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
