import arrowUrl from '../assets/ic_arrow_right.svg';
import { AssetIcon } from './AssetIcon';
import styles from './buttons.module.css';

interface NextButtonProps {
  disabled?: boolean;
  isBusy?: boolean;
  className?: string;
}

/** The round button of a form with several steps. Submits the form around it. */
export function NextButton({ disabled, isBusy, className = '' }: NextButtonProps) {
  return (
    <button
      type="submit"
      className={`${styles.next} ${className}`}
      aria-label="下一步"
      aria-busy={isBusy}
      disabled={disabled}
    >
      <AssetIcon src={arrowUrl} size={18} color="currentColor" />
    </button>
  );
}
