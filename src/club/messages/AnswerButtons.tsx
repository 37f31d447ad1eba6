import { PillButton } from '#/widgets/controls/PillButton';
import styles from './messages.module.css';

interface AnswerButtonsProps {
  onAgree: () => unknown;
  onRefuse: () => unknown;
}

/** For a request to the club, such as an application or a refund. */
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
