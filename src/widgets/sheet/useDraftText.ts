import { useEffect, useState } from 'react';
import { requestContext } from '#/data/requestContext';
import { PersonalDraft } from '#/data/stores/PersonalDraft';

/**
 * The text of a field. With `draftName`, changes are stored until the field closes, so that they survive an ended
 * session and a closed app.
 */
export function useDraftText(
  savedText: string,
  draftName: string | undefined,
): [text: string, setText: (text: string) => void] {
  const [text, setText] = useState(savedText);
  const [draft] = useState(() => draftName && new PersonalDraft<string>('long_texts', draftName));

  useEffect(() => {
    if (!draft) return;
    const { sessionEnd } = requestContext;
    draft.read().then(
      // Text that was typed meanwhile is newer.
      (kept) => setText((current) => (kept && current === savedText ? kept : current)),
      (error) => console.debug('failed to read the draft:', error),
    );
    return () => {
      // The user has saved or discarded the text, unless the session has closed the field.
      if (!sessionEnd.aborted) void draft.forget();
    };
  }, [draft, savedText]);

  function change(next: string) {
    setText(next);
    if (draft) void draft.keep(next);
  }

  return [text, change];
}
