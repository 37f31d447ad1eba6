import { type MouseEvent, type ReactNode, useEffect, useRef } from 'react';
import styles from './swipeRow.module.css';

interface SwipeRowProps {
  /** The name of the button behind the row. */
  action: string;
  /** The same for those who only hear it: a list has many such buttons. */
  actionLabel?: string;
  onAction: () => unknown;
  children: ReactNode;
}

/**
 * A row that is pushed aside to show a button. It scrolls, so that the browser tells a push from a
 * scroll of the list or a swipe to the next tab, and shows the button when the focus comes to it.
 */
export function SwipeRow({ action, actionLabel, onAction, children }: SwipeRowProps) {
  const row = useRef<HTMLDivElement>(null);

  useEffect(() => {
    if (row.current) return closeWhenLeft(row.current);
  }, []);

  /** A tap on an open row closes it, and doesn't open what the row leads to. */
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

/** Whatever else is used closes the row, so that there is one open row at most. */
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
