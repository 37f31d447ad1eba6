import { CircleX } from 'lucide-react';
import type { ComponentProps } from 'react';
import styles from './textField.module.css';
import { type TextInputOptions, useTextInput } from './useTextInput';

interface TextFieldProps
  extends Omit<ComponentProps<'input'>, keyof TextInputOptions>,
    TextInputOptions {
  /** Shows a clear button while the field holds text. */
  canClear?: boolean;
}

/** A text field with one line. `className` styles the box around it. */
export function TextField({
  value,
  onChange,
  maxLength,
  onTooLong,
  filter,
  canClear,
  className = '',
  ...rest
}: TextFieldProps) {
  const { text, clear, fieldProps } = useTextInput({
    value,
    onChange,
    maxLength,
    onTooLong,
    filter,
  });
  return (
    <div className={`${styles.box} ${className}`}>
      <input type="text" autoComplete="off" {...rest} {...fieldProps} className={styles.line} />
      {canClear && text && (
        <button
          type="button"
          className={styles.clear}
          aria-label="清除"
          // Keeps the focus in the field, so that the keyboard stays open.
          onPointerDown={(event) => event.preventDefault()}
          onClick={clear}
        >
          <CircleX size={18} aria-hidden />
        </button>
      )}
    </div>
  );
}
