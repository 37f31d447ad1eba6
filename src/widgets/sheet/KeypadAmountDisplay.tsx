import styles from './keypad.module.css';

interface KeypadAmountDisplayProps {
  hint: string;
  value: string;
}

/** What was typed on the keypad, with a caret after it; the hint while there is nothing. */
export function KeypadAmountDisplay({ hint, value }: KeypadAmountDisplayProps) {
  return (
    <output className={styles.display} data-empty={!value || undefined}>
      <span>{value || hint}</span>
      <KeypadCaret />
    </output>
  );
}

function KeypadCaret() {
  return <span className={styles.caret} />;
}
