import { splitEmojiRuns } from '../format/emojiRuns';
import styles from './text.module.css';

interface EmojiTextProps {
  text: string;
  /** Shows the whole text in several lines. By default it is cut after one line. */
  isWhole?: boolean;
  className?: string;
}

/** A text with enlarged emoji. */
export function EmojiText({ text, isWhole, className = '' }: EmojiTextProps) {
  let start = 0;
  return (
    <span className={`${styles.emojiText} ${className}`} data-whole={isWhole}>
      {splitEmojiRuns(text).map((run) => {
        const key = start;
        start += run.text.length;
        return run.isEmoji ? (
          <span key={key} className={styles.emoji}>
            {run.text}
          </span>
        ) : (
          run.text
        );
      })}
    </span>
  );
}
