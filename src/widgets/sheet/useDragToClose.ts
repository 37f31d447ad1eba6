import { type RefObject, useEffect, useEffectEvent } from 'react';
import { listScrollers, watchVerticalDrag } from '../gesture/watchVerticalDrag';

/**
 * Lets a finger pull the sheet down, and closes it when it is let go in a flick or more than half
 * the way. `--drag` tells the sheet's style how far it is pulled. `close` returns false when the sheet
 * stays open: it slides back up.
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
      // A finger on something that scrolls scrolls it, and leaves the sheet where it is.
      canBegin: (distance, touched) => distance > 0 && listScrollers(touched, element).length === 0,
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
