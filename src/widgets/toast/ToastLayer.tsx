/*
 * Draws what the toast store holds: a toast if there is one, otherwise the loading text. Each
 * `Toast` runs its own timer, which removes it from the store; the store then notifies this layer,
 * and a loading text that is still set appears again.
 */
import { useEffect, useSyncExternalStore } from 'react';
import { LoadingAnimation } from '../stateViews/LoadingView';
import styles from './toast.module.css';
import { getToastState, removeToast, type ShownToast, subscribeToToasts } from './toasts';

/** Shown above all pages. A toast hides the loading indicator while it is visible. */
export function ToastLayer() {
  const { toast, loading } = useSyncExternalStore(subscribeToToasts, getToastState);
  return (
    <div className={styles.layer} role="status" data-position={toast?.position ?? 'center'}>
      {toast && <Toast key={toast.id} toast={toast} />}
      {!toast && loading !== undefined && (
        <div className={styles.loading}>
          <LoadingAnimation />
          <span className={styles.loadingText}>{loading}</span>
        </div>
      )}
    </div>
  );
}

/**
 * The layer keys it by id, so a new toast mounts afresh with its own timer.
 */
function Toast({ toast }: { toast: ShownToast }) {
  const { id, duration, text, content } = toast;

  useEffect(() => {
    // Passing the id keeps a late timer from removing a newer toast.
    const timer = setTimeout(removeToast, duration, id);
    return () => clearTimeout(timer);
  }, [id, duration]);

  return (
    <div className={styles.toast} style={{ '--toast-duration': `${duration}ms` }}>
      {content ?? <p className={styles.text}>{text}</p>}
    </div>
  );
}
