import { Fragment, type ReactNode, useLayoutEffect, useState } from 'react';
import styles from './skeleton.module.css';

/** The delay and half of the fade of `skeleton.module.css`. */
const visibleAfter = 200;
/** When each skeleton on the screen has come, and when the last one went. */
const shown = new Set<{ since: number }>();
let lastGone = Number.NEGATIVE_INFINITY;

/** True if the skeleton takes the place of a visible one. If it also faded in, the page would blink. */
function useIsNext(): boolean {
  const [isNext] = useState(() => {
    const now = performance.now();
    return now - lastGone < 100 || [...shown].some(({ since }) => now - since > visibleAfter);
  });
  useLayoutEffect(() => {
    const entry = { since: isNext ? Number.NEGATIVE_INFINITY : performance.now() };
    shown.add(entry);
    return () => {
      shown.delete(entry);
      if (performance.now() - entry.since > visibleAfter) lastGone = performance.now();
    };
  }, [isNext]);
  return isNext;
}

interface SkeletonProps {
  /** Use the page's own styles, so that nothing moves when the content arrives. */
  children: ReactNode;
  /** Repeats the children, with `gap` between them. */
  count?: number;
  gap?: number;
  className?: string;
}

/**
 * A placeholder with the shape of the content that is loading. For pictures use an `AppImage` without `src`. It
 * animates only once: a phone that waits for a network should not keep drawing.
 */
export function Skeleton({ children, count = 1, gap, className = '' }: SkeletonProps) {
  const isNext = useIsNext();
  return (
    <div
      className={`${styles.skeleton} ${className}`}
      data-next={isNext || undefined}
      style={{ rowGap: gap }}
      role="status"
      aria-label="加载中"
    >
      {Array.from({ length: count }, (_, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: all are alike
        <Fragment key={index}>{children}</Fragment>
      ))}
    </div>
  );
}

/** A placeholder for one line of text, in the height of the current font. */
export function SkeletonText({ width }: { width: number | string }) {
  return <span className={styles.text} style={{ width }} />;
}
