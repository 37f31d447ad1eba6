/*
 * Shows a number between two buttons that ask the owner for one less or one more.
 */
import styles from './stepper.module.css';

interface StepperProps {
  value: number;
  min: number;
  max: number;
  onChange: (value: number) => void;
  /** The accessible name of the number. */
  name: string;
}

/**
 * Keeps no number itself and doesn't clamp: with `max` 5 and `value` 7, plus is disabled and minus
 * reports 6.
 */
export function Stepper({ value, min, max, onChange, name }: StepperProps) {
  return (
    <fieldset className={styles.stepper} aria-label={name}>
      <button
        type="button"
        className={styles.key}
        aria-label="减少"
        disabled={value <= min}
        onClick={() => onChange(value - 1)}
      >
        −
      </button>
      <output className={styles.value}>{value}</output>
      <button
        type="button"
        className={styles.key}
        aria-label="增加"
        disabled={value >= max}
        onClick={() => onChange(value + 1)}
      >
        +
      </button>
    </fieldset>
  );
}
