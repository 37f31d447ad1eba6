import checkmarkUrl from '../assets/ic_toast_checkmark.svg';
import styles from './toast.module.css';
import type { ToastOptions } from './toasts';

/** For `showToastWithOptions`: a check mark with what has succeeded, and a line on what comes next. */
export function buildSuccessToastOptions(title: string, message: string): ToastOptions {
  return {
    text: title,
    content: (
      <div className={styles.success}>
        <p className={styles.successTitle}>
          <img src={checkmarkUrl} width={20} height={20} alt="" />
          {title}
        </p>
        <p className={styles.successMessage}>{message}</p>
      </div>
    ),
  };
}
