import { Fragment, type ReactNode } from 'react';
import styles from './skeleton.module.css';

interface SkeletonProps {
  /** Made of the page's own styles, so that nothing moves when the content takes its place. */
  children: ReactNode;
  /** How many of them stand below one another, as far apart as the `gap` of the list says. */
  count?: number;
  gap?: number;
  className?: string;
}

/**
 * The shape of what is on its way. Pictures are an `AppImage` without a source. It breathes once and
 * then rests: a phone that waits for a network doesn't draw meanwhile.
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

/** A line of text to come, as high as the font around it makes a line. */
export function SkeletonText({ width }: { width: number | string }) {
  return <span className={styles.text} style={{ width }} />;
}
