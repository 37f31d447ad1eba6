import type { ComponentProps } from 'react';
import styles from './list.module.css';
import { PullToRefresh } from './PullToRefresh';

/**
 * One column that scrolls and can be pulled down to refresh: headers, bars that stick, lists, in the
 * order they are given. A list's loading, empty and error views fill what the others leave.
 */
export function RefreshableListView({ children, ...pull }: ComponentProps<typeof PullToRefresh>) {
  return (
    <PullToRefresh {...pull}>
      <div className={styles.scroller}>
        <div className={styles.column}>{children}</div>
      </div>
    </PullToRefresh>
  );
}
