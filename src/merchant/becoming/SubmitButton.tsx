import { PillButton } from '#/widgets/controls/PillButton';
import styles from './submitButton.module.css';

interface SubmitButtonProps {
  /** An incomplete form looks disabled, but a tap tells what is missing. */
  isComplete: boolean;
  onClick: () => Promise<void>;
}

export function SubmitButton({ isComplete, onClick }: SubmitButtonProps) {
  return (
    <PillButton
      className={isComplete ? '' : styles.incomplete}
      size="medium"
      tone="dark"
      onClick={onClick}
    >
      提交
    </PillButton>
  );
}
