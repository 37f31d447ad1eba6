import { type MouseEvent, type ReactNode, useEffect, useRef } from 'react';
import styles from './swipeRow.module.css';

interface SwipeRowProps {
  /** The text of the button behind the row. */
  action: string;
  /** The accessible name of the button, with the name of the row: a list has many such buttons. */
  actionLabel?: string;
  onAction: () => unknown;
  children: ReactNode;
}

/**
 * A row that is swiped aside to show a button. It scrolls natively, so the browser tells the swipe from a scroll of the
 * list or a swipe between tabs, and shows the button when it gets the focus.
 */
export function SwipeRow({ action, actionLabel, onAction, children }: SwipeRowProps) {
  const row = useRef<HTMLDivElement>(null);

  useEffect(() => {
    if (row.current) return closeWhenLeft(row.current);
  }, []);

  /** A tap on an open row only closes it. */
  function closeFirst(event: MouseEvent) {
    if (!row.current?.scrollLeft) return;
    event.stopPropagation();
    event.preventDefault();
    close(row.current);
  }

  return (
    <div ref={row} className={styles.row}>
      <div className={styles.content} onClickCapture={closeFirst}>
        {children}
      </div>
      <button
        type="button"
        className={styles.action}
        aria-label={actionLabel}
        onClick={() => {
          close(row.current);
          onAction();
        }}
      >
        {action}
      </button>
    </div>
  );
}

function close(row: HTMLElement | null): void {
  row?.scrollTo({ left: 0, behavior: 'smooth' });
}

/** Closes the row when anything else is used, so that at most one row is open. */
function closeWhenLeft(row: HTMLElement): () => void {
  const stop = new AbortController();
  for (const use of ['pointerdown', 'focusin', 'wheel']) {
    document.addEventListener(
      use,
      ({ target }) => {
        if (row.scrollLeft > 0 && !row.contains(target as Node)) close(row);
      },
      { capture: true, passive: true, signal: stop.signal },
    );
  }
  return () => stop.abort();
}
