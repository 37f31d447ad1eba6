import type { ReactNode } from 'react';
import { PillButton } from '../controls/PillButton';
import styles from './stateViews.module.css';

interface StateViewProps {
  title: string;
  /** The picture's address; 120 × 120. */
  picture?: string;
  message?: ReactNode;
  buttonText?: string;
  onAction?: () => unknown;
}

/** What a page shows in place of its content: nothing there, or nothing to be had. */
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
