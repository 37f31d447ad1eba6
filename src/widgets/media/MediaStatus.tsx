import { LoadingView } from '../stateViews/LoadingView';
import styles from './mediaViewer.module.css';

interface MediaStatusProps {
  status: 'loading' | 'shown' | 'failed';
  onRetry?: () => void;
}

/** Covers a picture or video while it loads, and after it has failed. */
export function MediaStatus({ status, onRetry }: MediaStatusProps) {
  if (status === 'shown') return null;
  if (status === 'loading') {
    return (
      <div className={styles.loading}>
        <LoadingView />
      </div>
    );
  }
  return (
    <div className={styles.failure} role="alert">
      <p>没有加载出来</p>
      <button type="button" onClick={onRetry}>
        重试
      </button>
    </div>
  );
}
