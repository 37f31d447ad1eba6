import { PillButton } from '#/widgets/controls/PillButton';
import styles from './messages.module.css';

interface AnswerButtonsProps {
  onAgree: () => unknown;
  onRefuse: () => unknown;
}

/** For what somebody has asked the club. */
export function AnswerButtons({ onAgree, onRefuse }: AnswerButtonsProps) {
  return (
    <div className={styles.answers}>
      <PillButton size="small" tone="dark" onClick={onAgree}>
        同意
      </PillButton>
      <PillButton size="small" tone="plain" onClick={onRefuse}>
        拒绝
      </PillButton>
    </div>
  );
}
