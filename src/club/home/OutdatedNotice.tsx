import { PillButton } from '#/widgets/controls/PillButton';
import { useRetryOnline } from '#/widgets/stateViews/useRetryOnline';
import styles from './outdatedNotice.module.css';

/** Shown at the bottom of a page when the club's information couldn't be refreshed. */
export function OutdatedNotice({ onRetry }: { onRetry: () => unknown }) {
  useRetryOnline(onRetry);
  return (
    <div className={styles.notice} role="status">
      俱乐部信息没有更新成功
      <PillButton size="small" tone="plain" onClick={onRetry}>
        重试
      </PillButton>
    </div>
  );
}
