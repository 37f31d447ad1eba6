import { ChevronUp } from 'lucide-react';
import { type ReactNode, type RefObject, useEffect, useEffectEvent, useId, useRef } from 'react';
import { findScrollableAncestors, watchVerticalDrag } from '../gesture/watchVerticalDrag';
import styles from './panel.module.css';
import { shouldExpand } from './shouldExpand';

interface RestingPanelProps {
  /** The accessible name. */
  name: string;
  /** The visible height while the panel is collapsed. */
  collapsedHeight: number;
  /** The free height above the expanded panel. */
  topGap: number;
  isExpanded: boolean;
  onChange: (isExpanded: boolean) => void;
  children: ReactNode;
}

/**
 * A panel with two heights over a page that stays usable. When collapsed, it can be dragged anywhere. When expanded,
 * its content scrolls, and a drag down from the top of the content collapses it. Fills the nearest positioned ancestor.
 */
export function RestingPanel({
  name,
  collapsedHeight,
  topGap,
  isExpanded,
  onChange,
  children,
}: RestingPanelProps) {
  const panel = useRef<HTMLElement>(null);
  const content = useRef<HTMLDivElement>(null);
  const contentId = useId();
  useDragBetweenHeights(panel, collapsedHeight, isExpanded, onChange);

  useEffect(() => {
    if (!isExpanded && content.current) content.current.scrollTop = 0;
  }, [isExpanded]);

  return (
    <div
      className={styles.stage}
      style={{ '--collapsed': `${collapsedHeight}px`, '--top-gap': `${topGap}px` }}
    >
      <section
        ref={panel}
        className={styles.panel}
        aria-label={name}
        data-expanded={isExpanded || undefined}
      >
        <div ref={content} id={contentId} className={styles.content} data-scrolls>
          {children}
        </div>
        <div className={styles.handle} />
        <button
          type="button"
          className={styles.toggle}
          aria-label={isExpanded ? '收起' : '展开'}
          aria-expanded={isExpanded}
          aria-controls={contentId}
          onClick={() => onChange(!isExpanded)}
        >
          <ChevronUp size={20} aria-hidden />
        </button>
      </section>
    </div>
  );
}

/** Sets `--drag` for the styles: how many pixels the panel is below its expanded position. */
function useDragBetweenHeights(
  panel: RefObject<HTMLElement | null>,
  collapsedHeight: number,
  isExpanded: boolean,
  onChange: (isExpanded: boolean) => void,
): void {
  const isDragging = useEffectEvent((distance: number, scrollers: readonly Element[]) => {
    const isAtTop = scrollers.every(({ scrollTop }) => scrollTop <= 0);
    return !isExpanded || (distance > 0 && isAtTop);
  });
  const measureMissing = useEffectEvent((element: HTMLElement, distance: number) => {
    const way = element.offsetHeight - collapsedHeight;
    return Math.min(way, Math.max(0, isExpanded ? distance : way + distance));
  });
  const settle = useEffectEvent(
    (element: HTMLElement, distance: number, flick: 'up' | 'down' | undefined) => {
      const risen = isExpanded ? 0 : -distance;
      onChange(shouldExpand(measureMissing(element, distance), flick, risen));
    },
  );
  /**
   * Expands the panel when the user tabs into it or writes in one of its text fields. Titles with `tabindex="-1"` get
   * their focus from the app, so they don't count.
   */
  const showFocused = useEffectEvent(({ target }: FocusEvent) => {
    const isSought =
      target instanceof Element && target.matches(':focus-visible:not([tabindex="-1"])');
    if (isSought && !isExpanded && !target.ariaExpanded) onChange(true);
  });

  useEffect(() => {
    const element = panel.current;
    if (!element) return;
    const stopWatching = watchVerticalDrag(element, {
      canBegin: (distance, touched) =>
        isDragging(distance, findScrollableAncestors(touched, element)),
      onMove: (distance) => {
        element.setAttribute('data-dragged', '');
        element.style.setProperty('--drag', `${measureMissing(element, distance)}px`);
        // Close the keyboard: it would cover the panel.
        if (document.activeElement instanceof HTMLElement) document.activeElement.blur();
      },
      onEnd: (distance, flick) => {
        element.removeAttribute('data-dragged');
        settle(element, distance, flick);
      },
    });
    const handleFocus = (event: FocusEvent) => showFocused(event);
    element.addEventListener('focusin', handleFocus);
    return () => {
      stopWatching();
      element.removeEventListener('focusin', handleFocus);
    };
  }, [panel]);
}
