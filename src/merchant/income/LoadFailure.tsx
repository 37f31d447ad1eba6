import { PillButton } from '#/widgets/controls/PillButton';
import { useRetryOnline } from '#/widgets/stateViews/useRetryOnline';
import styles from './earnings.module.css';

interface LoadFailureProps {
  text: string;
  onRetry: () => unknown;
}

/** Stands where an amount would: one that isn't known is never shown as nothing. */
export function LoadFailure({ text, onRetry }: LoadFailureProps) {
  useRetryOnline(onRetry);
  return (
    <div className={styles.failure}>
      {text}
      <PillButton size="small" tone="dark" onClick={onRetry}>
        重试
      </PillButton>
    </div>
  );
}
