import { splitEmojiRuns } from '../format/emojiRuns';
import styles from './text.module.css';

interface EmojiTextProps {
  text: string;
  className?: string;
}

/** One line whose emoji are large enough to be told apart. */
export function EmojiText({ text, className = '' }: EmojiTextProps) {
  let start = 0;
  return (
    <span className={`${styles.emojiText} ${className}`}>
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
