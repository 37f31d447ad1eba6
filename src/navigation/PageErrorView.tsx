import pictureUrl from './assets/error_common.svg';
import { navigation } from './navigator';
import { PageTitle } from './PageTitle';
import styles from './pageStack.module.css';

interface PageErrorViewProps {
  title?: string;
  message?: string;
  onRetry?: () => void;
}

/** Shown in place of a page that can't be opened. Part of the start bundle, so it also works without a network. */
export function PageErrorView({
  title = '这个页面打不开了',
  message,
  onRetry,
}: PageErrorViewProps) {
  return (
    <div className={styles.notice} role="alert">
      <img src={pictureUrl} width={120} height={120} alt="" />
      <PageTitle>{title}</PageTitle>
      {message && <p>{message}</p>}
      <div className={styles.buttons}>
        <button type="button" onClick={() => navigation.popOrGoHome()}>
          返回
        </button>
        {onRetry && (
          <button type="button" onClick={onRetry}>
            重试
          </button>
        )}
      </div>
    </div>
  );
}
