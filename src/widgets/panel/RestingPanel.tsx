import { ChevronUp } from 'lucide-react';
import { type ReactNode, type RefObject, useEffect, useEffectEvent, useId, useRef } from 'react';
import { listScrollers, watchVerticalDrag } from '../gesture/watchVerticalDrag';
import styles from './panel.module.css';
import { shouldExpand } from './shouldExpand';

interface RestingPanelProps {
  /** What the panel holds, for those who can't see it. */
  name: string;
  /** How much of it is seen while it rests below. */
  collapsedHeight: number;
  /** What stays free above it when it is expanded. */
  topGap: number;
  isExpanded: boolean;
  onChange: (isExpanded: boolean) => void;
  children: ReactNode;
}

/**
 * Rests at one of two heights over a page that stays usable. A finger drags it anywhere; once it is
 * expanded, what it holds scrolls, and drags it again from its top. It fills the nearest positioned
 * element around it.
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

/** `--drag` tells the panel's style how many points it is short of its full height. */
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
  /** Whoever walks through the panel with keys, or writes in it, gets to see where they are. */
  const showFocused = useEffectEvent(({ target }: FocusEvent) => {
    const isSought = target instanceof Element && target.matches(':focus-visible');
    if (isSought && !isExpanded && !target.ariaExpanded) onChange(true);
  });

  useEffect(() => {
    const element = panel.current;
    if (!element) return;
    const stopWatching = watchVerticalDrag(element, {
      canBegin: (distance, touched) => isDragging(distance, listScrollers(touched, element)),
      onMove: (distance) => {
        element.setAttribute('data-dragged', '');
        element.style.setProperty('--drag', `${measureMissing(element, distance)}px`);
        // The keyboard would cover what the person wants to see.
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
