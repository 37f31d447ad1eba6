import { type ComponentProps, useLayoutEffect, useRef, useState } from 'react';
import { fitInsertion } from './fitInsertion';
import styles from './textField.module.css';

interface TextFieldProps extends Omit<ComponentProps<'input'>, 'value' | 'onChange'> {
  value: string;
  /** Told about finished text: what an input method is still composing stays in the field. */
  onChange: (value: string) => void;
  /** In characters as people see them. */
  maxLength?: number;
}

/**
 * One line of text. The field keeps what is typed by itself, because a model notifies a turn later
 * and a field that is set back while it composes loses the input. A new `value` replaces it.
 */
export function TextField({
  value,
  onChange,
  maxLength = Number.POSITIVE_INFINITY,
  className = '',
  ...rest
}: TextFieldProps) {
  const [text, setText] = useState(value);
  const [lastValue, setLastValue] = useState(value);
  const input = useRef<HTMLInputElement>(null);
  const isComposing = useRef(false);
  const caret = useRef<number>(null);

  if (value !== lastValue) {
    setLastValue(value);
    setText(value);
  }

  useLayoutEffect(() => {
    if (caret.current !== null) input.current?.setSelectionRange(caret.current, caret.current);
    caret.current = null;
  });

  function accept(field: HTMLInputElement) {
    const typed = field.value;
    const fitting = fitInsertion(typed, field.selectionStart ?? typed.length, maxLength);
    if (fitting.text !== typed) caret.current = fitting.caret;
    setText(fitting.text);
    onChange(fitting.text);
  }

  return (
    <input
      type="text"
      autoComplete="off"
      {...rest}
      ref={input}
      className={`${styles.field} ${className}`}
      value={text}
      onChange={({ currentTarget }) => {
        if (isComposing.current) setText(currentTarget.value);
        else accept(currentTarget);
      }}
      onCompositionStart={() => {
        isComposing.current = true;
      }}
      onCompositionEnd={({ currentTarget }) => {
        isComposing.current = false;
        accept(currentTarget);
      }}
    />
  );
}
