/*
 * Provides the heading and the tappable row from which a list of club management entries is built.
 */
import { ChevronRight } from 'lucide-react';
import { useBusyAction } from '#/widgets/controls/useBusyAction';
import { CountBadge } from '#/widgets/text/CountBadge';
import styles from './manageRows.module.css';

export function ManageSectionTitle({ children }: { children: string }) {
  return <h2 className={styles.section}>{children}</h2>;
}

interface ManageEntryRowProps {
  title: string;
  /**
   * Without a value, or with an empty one, the row leaves out the whole element.
   */
  value?: string;
  /** For a value that asks for something to be done. */
  valueClassName?: string;
  /**
   * Shown as text. The count passed along with it is fixed at 0.
   */
  badge?: string;
  onClick: () => unknown;
}

/** A line of the club's management that opens a page. */
export function ManageEntryRow({
  title,
  value,
  valueClassName = '',
  badge,
  onClick,
}: ManageEntryRowProps) {
  // The button calls `run` instead of `onClick`, so that the row can report through `aria-busy`
  // that the action is still going on.
  const [run, isBusy] = useBusyAction(onClick);
  return (
    <button type="button" className={styles.row} aria-busy={isBusy} onClick={run}>
      <span className={styles.title}>{title}</span>
      {value && <span className={`${styles.value} ${valueClassName}`}>{value}</span>}
      <CountBadge count={0} overflow="dots" text={badge} />
      <ChevronRight className={styles.arrow} size={16} aria-hidden />
    </button>
  );
}
