import type { ComponentProps } from 'react';
import styles from './coverAppBar.module.css';
import { PageAppBar } from './PageAppBar';

interface CoverAppBarProps
  extends Pick<ComponentProps<typeof PageAppBar>, 'hasBackButton' | 'leading' | 'actions'> {
  title: string;
  /** True when the picture is scrolled away; see `useIsScrolledPast`. */
  isCollapsed: boolean;
  /** The bar fades in as the page scrolls. Needs a tall picture. */
  fades?: boolean;
}

/**
 * An app bar over the cover picture of a page. It turns into a normal bar with a title once the picture is scrolled
 * away. Must be the first child of the scrolling element.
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
