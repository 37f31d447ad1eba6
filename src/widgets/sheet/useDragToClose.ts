import { type RefObject, useEffect, useEffectEvent } from 'react';
import { findScrollableAncestors, watchVerticalDrag } from '../gesture/watchVerticalDrag';

/**
 * Lets the user drag the sheet down. Closes it after a flick or a drag of more than half its height. Sets `--drag` for
 * the styles, in pixels. If `close` returns false, the sheet stays open and slides back up.
 */
export function useDragToClose(
  sheet: RefObject<HTMLElement | null>,
  close: () => boolean,
  isActive: boolean,
): void {
  const onClose = useEffectEvent(close);
  useEffect(() => {
    const element = sheet.current;
    if (!element || !isActive) return;
    return watchVerticalDrag(element, {
      // A drag on scrollable content scrolls it instead.
      canBegin: (distance, touched) =>
        distance > 0 && findScrollableAncestors(touched, element).length === 0,
      onMove: (distance) => {
        element.setAttribute('data-dragged', '');
        element.style.setProperty('--drag', `${Math.max(0, distance)}px`);
      },
      onEnd: (distance, flick) => {
        element.removeAttribute('data-dragged');
        const isPulledDown = flick === 'down' || distance > element.offsetHeight / 2;
        if (!isPulledDown || !onClose()) element.style.removeProperty('--drag');
      },
    });
  }, [sheet, isActive]);
}
