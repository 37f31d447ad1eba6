import { type ReactNode, useLayoutEffect, useRef, useState } from 'react';
import styles from './swipedTabs.module.css';
import { TextTabBar } from './TextTabBar';

interface SwipedTabsProps {
  names: readonly string[];
  selectedIndex: number;
  onSelect: (index: number) => void;
  /** One page for each name, with its own scroll position. Rendered when it first comes into view. */
  children: readonly ReactNode[];
}

/** Up to this number, tabs share the width. More tabs scroll. */
const maxStretched = 4;

/** Pages side by side. A tap on a tab or a swipe changes the page. */
export function SwipedTabs({ names, selectedIndex, onSelect, children }: SwipedTabsProps) {
  const pages = useRef<HTMLDivElement>(null);
  /** The page that a tap scrolls to. Pages on the way there are not selected. */
  const destination = useRef<number>(null);
  const firstIndex = useRef(selectedIndex);
  const [seen, setSeen] = useState<readonly number[]>([selectedIndex]);

  useLayoutEffect(() => scrollToPage(pages.current, firstIndex.current, 'instant'), []);

  function see(...indexes: number[]) {
    if (indexes.some((index) => !seen.includes(index))) setSeen([...seen, ...indexes]);
  }

  function followScroll() {
    if (!pages.current) return;
    const place = pages.current.scrollLeft / pages.current.clientWidth;
    const index = Math.round(place);
    if (destination.current === null) {
      see(Math.floor(place), Math.ceil(place));
      if (index !== selectedIndex) onSelect(index);
    }
    if (destination.current === index) destination.current = null;
  }

  return (
    <div className={styles.frame} data-scrolls>
      <TextTabBar
        className={styles.bar}
        items={names.map((name) => ({ name }))}
        selectedIndex={selectedIndex}
        onSelect={(index) => {
          destination.current = index;
          see(index);
          onSelect(index);
          scrollToPage(pages.current, index, 'smooth');
        }}
        isStretched={names.length <= maxStretched}
      />
      <div
        ref={pages}
        className={styles.pages}
        onScroll={followScroll}
        onPointerDown={() => {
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
            {seen.includes(index) && page}
          </div>
        ))}
      </div>
    </div>
  );
}

function scrollToPage(pages: HTMLElement | null, index: number, behavior: ScrollBehavior): void {
  pages?.scrollTo({ left: index * pages.clientWidth, behavior });
}
