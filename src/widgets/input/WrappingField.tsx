import type { ComponentProps } from 'react';
import { TextArea } from './TextArea';

const joinLines = (text: string) => text.replace(/\n/g, '');

/** A field for one line of text. It wraps a long text, so that all of it is visible. */
export function WrappingField(props: Omit<ComponentProps<typeof TextArea>, 'filter' | 'rows'>) {
  return (
    <TextArea
      enterKeyHint="done"
      {...props}
      rows={1}
      filter={joinLines}
      onKeyDown={(event) => {
        if (event.key !== 'Enter' || event.nativeEvent.isComposing) return;
        event.preventDefault();
        event.currentTarget.blur();
      }}
    />
  );
}
