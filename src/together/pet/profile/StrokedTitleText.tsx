import styles from './strokedTitleText.module.css';

/** Green letters with a black outline and a bar beneath: a tag above a text. */
export function StrokedTitleText({ text }: { text: string }) {
  return (
    // The outline is the same text behind the letters.
    <span className={styles.stroked} data-text={text}>
      <span>{text}</span>
    </span>
  );
}
