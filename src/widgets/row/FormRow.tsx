import { ChevronRight, CircleAlert, Lock } from 'lucide-react';
import type { ReactNode } from 'react';
import { useBusyAction } from '../controls/useBusyAction';
import { CountBadge } from '../text/CountBadge';
import { showTextToast } from '../toast/toasts';
import styles from './formRow.module.css';

interface FormRowProps {
  title: ReactNode;
  /** The current value: a text, a picture or a control. */
  value?: ReactNode;
  /** Shown in grey while there is no value. */
  hint?: string | undefined;
  badge?: string | undefined;
  /** Without it the row is static and has no arrow. */
  onClick?: () => unknown;
  /** Disables the row while something else still runs. */
  isWaiting?: boolean;
  hasError?: boolean;
  /** Explains why the row is locked. A tap only shows this text. */
  lockedReason?: string | undefined;
}

/** A row of a form, of settings or of a menu. Put it into a `FormSection`. */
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
