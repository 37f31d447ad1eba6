/*
 * Combines a textarea with the shared input logic of `useTextInput` and a height that follows the
 * text. The displayed text is the local state of that hook, while `value` holds what the parent
 * has accepted.
 */
import { type ComponentProps, type RefObject, useRef } from 'react';
import { countCharacters } from './fitInsertion';
import styles from './textField.module.css';
import { useContentHeight } from './useContentHeight';
import { type TextInputOptions, useTextInput } from './useTextInput';

/**
 * The native types of `value`, `onChange` and `maxLength` are left out, so that those of
 * `TextInputOptions` apply: `onChange` gets a string, not an event.
 */
interface TextAreaProps
  extends Omit<ComponentProps<'textarea'>, 'ref' | keyof TextInputOptions>,
    TextInputOptions {
  ref?: RefObject<HTMLTextAreaElement | null>;
  /** Shows the length of the text beside `maxLength`. */
  hasCounter?: boolean;
}

/** A text field with several lines. Starts `rows` high and grows with the text. */
export function TextArea({
  ref,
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
  const ownRef = useRef<HTMLTextAreaElement>(null);
  // Measuring needs the element even if the caller passes no `ref`.
  const field = ref ?? ownRef;
  useContentHeight(field);
  const { fieldProps } = useTextInput({ value, onChange, maxLength, onTooLong, filter });
  return (
    <div className={`${styles.box} ${styles.tall} ${className}`}>
      <textarea
        {...rest}
        {...fieldProps}
        ref={field}
        className={styles.lines}
        style={{ '--rows': rows }}
      />
      {hasCounter && maxLength && (
        <span className={styles.counter}>
          {countCharacters(value)}/{maxLength}
        </span>
      )}
    </div>
  );
}
