import { useAnswer } from '../dialog/useAnswer';
import styles from './sheet.module.css';

interface SheetActionsProps {
  title: string;
  titleId: string;
  confirmText: string;
  /** Without it the button submits the form around it. */
  onConfirm?: () => void;
}

/** Heads a sheet that is asked for a value: the way out, what is asked, the way on. */
export function SheetActions({ title, titleId, confirmText, onConfirm }: SheetActionsProps) {
  const answer = useAnswer<never>();
  return (
    <header className={styles.actions}>
      <button type="button" onClick={() => answer()}>
        取消
      </button>
      <h2 id={titleId} className={styles.title}>
        {title}
      </h2>
      <button type={onConfirm ? 'button' : 'submit'} className={styles.confirm} onClick={onConfirm}>
        {confirmText}
      </button>
    </header>
  );
}
