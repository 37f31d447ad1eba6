import { type ChangeEvent, type CompositionEvent, useRef, useState } from 'react';
import { moveCaret, readSelection, type TextElement } from './editAtCaret';
import { fitInsertion } from './fitInsertion';

export interface TextInputOptions {
  value: string;
  /** Told about finished text: what an input method is still composing stays in the field. */
  onChange: (value: string) => void;
  /** In characters as people see them. */
  maxLength?: number;
  /** Told when text had to be left out for it. */
  onTooLong?: (() => void) | undefined;
  /** Takes out what may not be entered. */
  filter?: ((text: string) => string) | undefined;
}

/**
 * What every field for text has in common. The field keeps what is typed by itself, because a model
 * notifies a turn later and a field that is set back while it composes loses the input. A new
 * `value` replaces it.
 */
export function useTextInput({
  value,
  onChange,
  maxLength = Number.POSITIVE_INFINITY,
  countLength,
  onTooLong,
  filter = (text) => text,
}: TextInputOptions & {
  /** Counts what `maxLength` limits in another way. */
  countLength?: (text: string) => number;
}) {
  const [text, setText] = useState(value);
  const [lastValue, setLastValue] = useState(value);
  const isComposing = useRef(false);

  if (value !== lastValue) {
    setLastValue(value);
    // The model may answer after the next word has begun.
    if (!isComposing.current) setText(value);
  }

  function replace(next: string) {
    setText(next);
    onChange(next);
  }

  function accept(field: TextElement) {
    const typed = field.value;
    const caret = readSelection(field)[1];
    const before = filter(typed.slice(0, caret));
    const filtered = before + filter(typed.slice(caret));
    const fitting = fitInsertion(filtered, before.length, maxLength, countLength);
    if (fitting.text !== filtered) onTooLong?.();
    if (fitting.text !== typed) {
      // A redraw would move the caret to the end, or find that the text is the one before.
      field.value = fitting.text;
      moveCaret(field, fitting.caret);
    }
    replace(fitting.text);
  }

  return {
    text,
    isComposing: () => isComposing.current,
    clear: () => replace(''),
    fieldProps: {
      value: text,
      onChange: ({ currentTarget }: ChangeEvent<TextElement>) => {
        if (isComposing.current) setText(currentTarget.value);
        else accept(currentTarget);
      },
      onCompositionStart: () => {
        isComposing.current = true;
      },
      onCompositionEnd: ({ currentTarget }: CompositionEvent<TextElement>) => {
        isComposing.current = false;
        accept(currentTarget);
      },
    },
  };
}
