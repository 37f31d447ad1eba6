import type { ComponentProps } from 'react';
import { countCharacters } from './fitInsertion';
import styles from './textField.module.css';
import { type TextInputOptions, useTextInput } from './useTextInput';

interface TextAreaProps
  extends Omit<ComponentProps<'textarea'>, keyof TextInputOptions>,
    TextInputOptions {
  /** Shows how much of `maxLength` is used. */
  hasCounter?: boolean;
}

/** Text of several lines; `rows` high at first, it grows with what is written. */
export function TextArea({
  value,
  onChange,
  maxLength,
  onTooLong,
  filter,
  hasCounter,
  rows = 3,
  className = '',
  ...rest
}: TextAreaProps) {
  const { fieldProps } = useTextInput({ value, onChange, maxLength, onTooLong, filter });
  return (
    <div className={`${styles.box} ${styles.tall} ${className}`}>
      <textarea {...rest} {...fieldProps} className={styles.lines} style={{ '--rows': rows }} />
      {hasCounter && maxLength && (
        <span className={styles.counter}>
          {countCharacters(value)}/{maxLength}
        </span>
      )}
    </div>
  );
}
