import styles from './strokedTitleText.module.css';

/** A label above a text: green letters with a black outline and a bar below. */
export function StrokedTitleText({ text }: { text: string }) {
  return (
    // The style sheet draws the outline: the same text behind the letters.
    <span className={styles.stroked} data-text={text}>
      <span>{text}</span>
    </span>
  );
}
