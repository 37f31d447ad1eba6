import type { ReactNode } from 'react';
import { PillButton } from '../controls/PillButton';
import styles from './stateViews.module.css';

interface StateViewProps {
  title: string;
  /** The address of a picture with 120 × 120 pixels. */
  picture?: string;
  message?: ReactNode;
  buttonText?: string;
  onAction?: () => unknown;
}

/** Shown instead of a page's content when it is empty or has failed. */
export function StateView({ title, picture, message, buttonText, onAction }: StateViewProps) {
  return (
    <div className={styles.state}>
      {picture && <img className={styles.picture} src={picture} width={120} height={120} alt="" />}
      <h2 className={styles.title}>{title}</h2>
      {message && <p className={styles.message}>{message}</p>}
      {onAction && (
        <PillButton className={styles.button} size="small" onClick={onAction}>
          {buttonText || '刷新'}
        </PillButton>
      )}
    </div>
  );
}
