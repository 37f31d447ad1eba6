import checkmarkUrl from '../assets/ic_toast_checkmark.svg';
import styles from './toast.module.css';
import type { ToastOptions } from './toasts';

/** Options for `showToastWithOptions`: a check mark with a title and a message, and a picture of 59 × 83 above. */
export function buildSuccessToastOptions(
  title: string,
  message: string,
  pictureUrl?: string,
): ToastOptions {
  return {
    text: title,
    content: (
      <div className={styles.success}>
        {pictureUrl && (
          <img className={styles.successPicture} src={pictureUrl} width={59} height={83} alt="" />
        )}
        <p className={styles.successTitle}>
          <img src={checkmarkUrl} width={20} height={20} alt="" />
          {title}
        </p>
        <p className={styles.successMessage}>{message}</p>
      </div>
    ),
  };
}
