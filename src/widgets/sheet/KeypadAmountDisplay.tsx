import styles from './keypad.module.css';

interface KeypadAmountDisplayProps {
  hint: string;
  value: string;
}

/** The number typed on the keypad with a caret, or the hint while it is empty. */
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
