import { type RefObject, useEffect } from 'react';
import { registerAppLifecycleObserver } from '#/navigation/appLifecycle';
import { type ExposedCard, exposureItemOf, reportExposure } from './exposure';

/**
 * Reports a view when the card becomes visible, and again when the user returns from another app. Cards outside the
 * viewport or on a covered page don't count.
 */
export function useExposureReport(
  card: RefObject<Element | null>,
  { postId, campaignId }: ExposedCard,
): void {
  useEffect(() => {
    const element = card.current;
    const item = exposureItemOf({ postId, campaignId });
    if (!element || !item) return;

    const observer = new IntersectionObserver((changes) => {
      if (!changes.some(({ isIntersecting }) => isIntersecting)) return;
      observer.disconnect();
      reportExposure(item);
    });
    const stopObserving = registerAppLifecycleObserver({
      onAppResumed: () => observer.observe(element),
      onAppPaused: () => observer.disconnect(),
    });
    return () => {
      stopObserving();
      observer.disconnect();
    };
  }, [card, postId, campaignId]);
}
