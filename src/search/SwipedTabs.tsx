/*
 * Lays pages out in one row that scrolls sideways, and keeps the scroll position and the selected
 * index in step. A swipe goes from the scroll position to onSelect, a tap on a name from onSelect
 * to the scroll position. The ref `destination` tells the two apart. Pages that aren't selected
 * are inert, so they take neither focus nor taps.
 */
import { type ReactNode, useLayoutEffect, useRef } from 'react';
import { TextTabBar } from '#/widgets/controls/TextTabBar';
import styles from './swipedTabs.module.css';

interface SwipedTabsProps {
  names: string[];
  selectedIndex: number;
  onSelect: (index: number) => void;
  /** One for each name; each scrolls by itself. */
  children: ReactNode[];
}

/** Pages side by side: a tap on a name or a swipe leads from one to the next. */
export function SwipedTabs({ names, selectedIndex, onSelect, children }: SwipedTabsProps) {
  const pages = useRef<HTMLDivElement>(null);
  /** Where a tap leads: the pages on the way there aren't chosen. */
  const destination = useRef<number>(null);
  const firstIndex = useRef(selectedIndex);

  // Runs once, before the first paint, so the first page doesn't flash up. A later selectedIndex
  // from the parent doesn't scroll: to move the pages, the parent must mount them again with a new
  // key.
  useLayoutEffect(() => scrollToPage(pages.current, firstIndex.current, 'instant'), []);

  function followScroll() {
    if (!pages.current) return;
    // The nearest page counts. At a width of 400, a scroll of 190 gives 0 and one of 210 gives 1.
    const index = Math.round(pages.current.scrollLeft / pages.current.clientWidth);
    if (destination.current === null && index !== selectedIndex) onSelect(index);
    if (destination.current === index) destination.current = null;
  }

  return (
    <div className={styles.frame} data-scrolls>
      <TextTabBar
        className={styles.bar}
        items={names.map((name) => ({ name }))}
        selectedIndex={selectedIndex}
        onSelect={(index) => {
          // Set before the scroll starts, or a smooth way from page 0 to 2 would select page 1 in
          // passing.
          destination.current = index;
          onSelect(index);
          scrollToPage(pages.current, index, 'smooth');
        }}
        isStretched
      />
      <div
        ref={pages}
        className={styles.pages}
        onScroll={followScroll}
        onPointerDown={() => {
          // A finger on the pages takes over from a tap's scroll, so the swipe may select again.
          destination.current = null;
        }}
      >
        {children.map((page, index) => (
          <div
            key={names[index]}
            className={styles.page}
            role="tabpanel"
            aria-label={names[index]}
            inert={index !== selectedIndex}
          >
            {page}
          </div>
        ))}
      </div>
    </div>
  );
}

function scrollToPage(pages: HTMLElement | null, index: number, behavior: ScrollBehavior): void {
  pages?.scrollTo({ left: index * pages.clientWidth, behavior });
}
