import type { ComponentProps } from 'react';
import styles from './list.module.css';
import { PullToRefresh } from './PullToRefresh';

/** A scrolling column with pull-to-refresh. The loading, empty and error views of a list fill the remaining height. */
export function RefreshableListView({ children, ...pull }: ComponentProps<typeof PullToRefresh>) {
  return (
    <PullToRefresh {...pull}>
      <div className={styles.scroller}>
        <div className={styles.column}>{children}</div>
      </div>
    </PullToRefresh>
  );
}
