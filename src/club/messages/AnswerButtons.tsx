import { PillButton } from '#/widgets/controls/PillButton';
import styles from './messages.module.css';

interface AnswerButtonsProps {
  /** Who asks, or for what. */
  about?: string | undefined;
  onAgree: () => unknown;
  onRefuse: () => unknown;
}

/** For a request to the club, such as an application or a refund. */
export function AnswerButtons({ about, onAgree, onRefuse }: AnswerButtonsProps) {
  return (
    <div className={styles.answers}>
      <PillButton size="small" tone="dark" about={about} onClick={onAgree}>
        同意
      </PillButton>
      <PillButton size="small" tone="plain" about={about} onClick={onRefuse}>
        拒绝
      </PillButton>
    </div>
  );
}
