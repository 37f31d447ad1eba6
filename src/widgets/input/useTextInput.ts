import { type ChangeEvent, type CompositionEvent, useRef, useState } from 'react';
import { moveCaret, readSelection, type TextElement } from './editAtCaret';
import { countCharacters, fitInsertion } from './fitInsertion';

export interface TextInputOptions {
  value: string;
  /** Not called while an input method is still composing. */
  onChange: (value: string) => void;
  /** In visible characters. A text that is already longer may stay so, but not grow. */
  maxLength?: number;
  /** Called when text was cut to `maxLength`. */
  onTooLong?: (() => void) | undefined;
  /** Removes characters that are not allowed. */
  filter?: ((text: string) => string) | undefined;
}

/**
 * The shared logic of all text fields. The typed text is local state: a model notifies in a later task, and resetting a
 * field during composition would lose the input. A new `value` replaces the text.
 */
export function useTextInput({
  value,
  onChange,
  maxLength = Number.POSITIVE_INFINITY,
  countLength = countCharacters,
  onTooLong,
  filter = (text) => text,
}: TextInputOptions & {
  /** Replaces the way in which characters are counted for `maxLength`. */
  countLength?: (text: string) => number;
}) {
  const [text, setText] = useState(value);
  const [lastValue, setLastValue] = useState(value);
  const isComposing = useRef(false);
  /** The length of the longest `value` beyond `maxLength`. Cutting it would lose what the user hasn't touched. */
  const longest = useRef(0);

  if (value !== lastValue) {
    setLastValue(value);
    // The model may notify when the next composition has already started.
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
    if (value.length > maxLength) longest.current = Math.max(longest.current, countLength(value));
    const max = Math.max(maxLength, longest.current);
    const fitting = fitInsertion(filtered, before.length, max, countLength);
    if (fitting.text !== filtered) onTooLong?.();
    if (fitting.text !== typed) {
      // Set it directly: a render would move the caret to the end, or be skipped because the state is unchanged.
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
