import type { ComponentProps } from 'react';
import styles from './coverAppBar.module.css';
import { PageAppBar } from './PageAppBar';

interface CoverAppBarProps
  extends Pick<ComponentProps<typeof PageAppBar>, 'hasBackButton' | 'leading' | 'actions'> {
  title: string;
  /** The picture has been scrolled away; see `useIsScrolledPast`. */
  isCollapsed: boolean;
  /** Follows the finger, for a picture that is high enough. */
  fades?: boolean;
}

/**
 * Lies over the picture that heads a page, and becomes a bar with a title when that has been scrolled
 * away. The first thing in the part that scrolls.
 */
export function CoverAppBar({ title, isCollapsed, fades, ...bar }: CoverAppBarProps) {
  return (
    <div
      className={styles.frame}
      data-collapsed={isCollapsed || undefined}
      data-fades={fades || undefined}
    >
      <PageAppBar
        {...bar}
        className={styles.bar}
        title={isCollapsed && <span className={styles.title}>{title}</span>}
      />
    </div>
  );
}
