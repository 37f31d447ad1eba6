import { Fragment, type ReactNode } from 'react';
import styles from './skeleton.module.css';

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
  return (
    <div
      className={`${styles.skeleton} ${className}`}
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
