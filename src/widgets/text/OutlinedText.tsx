import styles from './text.module.css';

/** Green display letters with a black outline. */
export function OutlinedText({ text }: { text: string }) {
  return <span className={styles.outlined}>{text}</span>;
}
