import { PillButton } from '#/widgets/controls/PillButton';
import styles from './messages.module.css';

interface AnswerButtonsProps {
  onAgree: () => unknown;
  onRefuse: () => unknown;
  disabled?: boolean;
}

/** For a request to the club, such as an application or a refund. */
export function AnswerButtons({ onAgree, onRefuse, disabled = false }: AnswerButtonsProps) {
  return (
    <div className={styles.answers}>
      <PillButton size="small" tone="dark" disabled={disabled} onClick={onAgree}>
        同意
      </PillButton>
      <PillButton size="small" tone="plain" disabled={disabled} onClick={onRefuse}>
        拒绝
      </PillButton>
    </div>
  );
}
