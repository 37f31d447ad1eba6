import { ChevronRight, CircleAlert, Lock } from 'lucide-react';
import type { ReactNode } from 'react';
import { useBusyAction } from '../controls/useBusyAction';
import { CountBadge } from '../text/CountBadge';
import { showTextToast } from '../toast/toasts';
import styles from './formRow.module.css';

interface FormRowProps {
  title: ReactNode;
  /** What has been entered or chosen: a text, a picture, or a control of its own. */
  value?: ReactNode;
  /** Stands in grey while there is no value: what to choose, or how the matter is at present. */
  hint?: string | undefined;
  badge?: string | undefined;
  /** Without it the row only shows, and has no arrow. */
  onClick?: () => unknown;
  /** Something that began elsewhere still runs: the row takes no taps. */
  isWaiting?: boolean;
  hasError?: boolean;
  /** Why nothing can be changed here now; a tap says it, and does nothing else. */
  lockedReason?: string | undefined;
}

/** A line of a form, of settings or of a menu. Rows stand in a `FormSection`. */
export function FormRow({
  title,
  value,
  hint,
  badge,
  onClick,
  isWaiting,
  hasError,
  lockedReason,
}: FormRowProps) {
  const [run, isBusy] = useBusyAction(onClick);
  const content = (
    <>
      <RowTitle hasError={hasError}>{title}</RowTitle>
      {(value || hint) && (
        <span className={styles.value} data-hint={!value || undefined}>
          {value || hint}
        </span>
      )}
      {badge && <CountBadge count={0} overflow="dots" text={badge} />}
    </>
  );
  if (!onClick) return <div className={styles.row}>{content}</div>;
  return (
    <button
      type="button"
      className={styles.row}
      onClick={lockedReason ? () => showTextToast(lockedReason) : run}
      disabled={isWaiting}
      aria-busy={isBusy || isWaiting}
    >
      {content}
      {lockedReason ? (
        <Lock className={styles.arrow} size={16} role="img" aria-label="已锁定" />
      ) : (
        <ChevronRight className={styles.arrow} size={16} aria-hidden />
      )}
    </button>
  );
}

interface RowTitleProps {
  children: ReactNode;
  hasError?: boolean | undefined;
}

export function RowTitle({ children, hasError }: RowTitleProps) {
  return (
    <span className={styles.title}>
      {children}
      {hasError && (
        <CircleAlert className={styles.error} size={16} role="img" aria-label="需要修改" />
      )}
    </span>
  );
}
