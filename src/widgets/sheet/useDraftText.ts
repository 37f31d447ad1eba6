import { useEffect, useRef, useState } from 'react';
import { requestContext } from '#/data/requestContext';
import { PersonalDraft } from '#/data/stores/PersonalDraft';

type Save = (text: string) => Promise<boolean>;

/**
 * The text of a field. With `draftName`, changes are stored until the field closes, so that they survive an ended
 * session and a closed app. A text that is sent with `send` stays stored until it is saved, even if the field closes.
 */
export function useDraftText(
  savedText: string,
  draftName: string | undefined,
): [text: string, setText: (text: string) => void, send: (save: Save) => Promise<boolean>] {
  const [text, setText] = useState(savedText);
  const [draft] = useState(() => draftName && new PersonalDraft<string>('long_texts', draftName));
  const isSent = useRef(false);

  useEffect(() => {
    if (!draft) return;
    const { sessionEnd } = requestContext;
    draft.read().then(
      // Text that was typed meanwhile is newer.
      (kept) => setText((current) => (kept && current === savedText ? kept : current)),
      (error) => console.debug('failed to read the draft:', error),
    );
    return () => {
      // The user has discarded the text, unless it is sent or the session has closed the field.
      if (!sessionEnd.aborted && !isSent.current) void draft.forget();
    };
  }, [draft, savedText]);

  function change(next: string) {
    setText(next);
    if (draft) void draft.keep(next);
  }

  async function send(save: Save) {
    isSent.current = true;
    const isSaved = await save(text);
    isSent.current = isSaved;
    if (isSaved && draft) void draft.forget();
    return isSaved;
  }

  return [text, change, send];
}
