import { PillButton } from '#/widgets/controls/PillButton';
import { useRetryOnline } from '#/widgets/stateViews/useRetryOnline';
import styles from './earnings.module.css';

interface LoadFailureProps {
  text: string;
  onRetry: () => unknown;
}

/** Replaces an amount that couldn't be loaded, so that it isn't mistaken for zero. */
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
