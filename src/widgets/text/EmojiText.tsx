import { splitEmojiRuns } from '../format/emojiRuns';
import styles from './text.module.css';

interface EmojiTextProps {
  text: string;
  /** All of the text, in as many lines as it takes; otherwise what fits into one. */
  isWhole?: boolean;
  className?: string;
}

/** A text whose emoji are large enough to be told apart. */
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
