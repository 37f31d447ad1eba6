import { type KeyboardEvent, useEffect, useRef, useState } from 'react';
import { PersonalDraft } from '#/data/stores/PersonalDraft';
import { isBlankText } from '#/platform/chat/isBlankText';
import { useBusyAction } from '#/widgets/controls/useBusyAction';
import { deleteAtCaret, insertAtCaret } from '#/widgets/input/editAtCaret';
import { countCodePoints } from '#/widgets/input/fitInsertion';
import { useContentHeight } from '#/widgets/input/useContentHeight';
import { useTextInput } from '#/widgets/input/useTextInput';
import { showTextToast } from '#/widgets/toast/toasts';
import type { SendMessage } from './sendMessage';

const longestText = 500;

/** The text somebody writes. It stays in its field until its message stands in the list. */
export function useMessageField(conversationId: string, send: SendMessage) {
  const { text: value, latest, change } = useKeptText(conversationId);
  const field = useRef<HTMLTextAreaElement>(null);
  /** Sent already, but still in the field, where an input method composes behind it. */
  const leftover = useRef('');
  /** What stood in the field at each press of "send", until that message stands in the list. */
  const pressed = useRef<string[]>([]);

  useContentHeight(field);
  const { text, isComposing, fieldProps } = useTextInput({
    value,
    onChange: change,
    filter: dropLeftover,
    maxLength: longestText,
    countLength: countCodePoints,
    onTooLong: () => showTextToast('不能超过500字'),
  });

  const [sendPressed, isSending] = useBusyAction(async () => {
    for (let [typed] = pressed.current; typed; [typed] = pressed.current) {
      const hasSent = await send({ kind: 'txt', text: typed });
      const later = pressed.current.slice(1);
      pressed.current = [];
      if (!hasSent) return;
      if (isComposing()) leftover.current += typed;
      change(dropStart(latest.current, typed));
      // Nothing is left of a second press on the same text.
      pressed.current = later
        .map((text) => dropStart(text, typed))
        .filter((text) => !isBlankText(text));
    }
  });

  /** Quick typists press again while the message before is still being stored: that one goes next. */
  function sendTypedText() {
    if (isComposing()) endComposition(field.current);
    const typed = field.current?.value ?? '';
    if (isBlankText(typed)) return showTextToast('不可输入空白消息');
    pressed.current.push(typed);
    void sendPressed();
  }

  /** Gets what stands before the caret first. */
  function dropLeftover(part: string): string {
    const { length } = part.startsWith(leftover.current) ? leftover.current : '';
    leftover.current = '';
    return part.slice(length);
  }

  function sendOnEnter(event: KeyboardEvent) {
    if (event.key !== 'Enter' || event.shiftKey || isForInputMethod(event.nativeEvent)) return;
    event.preventDefault();
    sendTypedText();
  }

  return {
    field,
    fieldProps: { ...fieldProps, onKeyDown: sendOnEnter },
    hasText: !isBlankText(text),
    isSending,
    sendTypedText,
    insertAtCursor: (emoji: string) => field.current && insertAtCaret(field.current, emoji),
    deleteBackward: () => field.current && deleteAtCaret(field.current),
  };
}

const dropStart = (text: string, start: string): string =>
  text.startsWith(start) ? text.slice(start.length) : text;

/** The text of a chat is there again after a reload, a killed app and an ended session. */
function useKeptText(conversationId: string) {
  const [draft] = useState(() => new PersonalDraft<string>('chat_texts', conversationId));
  const [text, setText] = useState('');
  const latest = useRef(text);

  useEffect(() => {
    draft.read().then((kept) => {
      // What has been typed meanwhile is newer.
      if (!kept || latest.current) return;
      latest.current = kept;
      setText(kept);
    });
  }, [draft]);

  /** Also once the page is closed: a text that has been sent must not come back. */
  function change(next: string) {
    latest.current = next;
    setText(next);
    void (next ? draft.keep(next) : draft.forget());
  }

  return { text, latest, change };
}

/** Safari ends a composition before it tells of the key that does so, and marks only its code. */
function isForInputMethod({ isComposing, keyCode }: globalThis.KeyboardEvent): boolean {
  return isComposing || keyCode === 229;
}

/** As leaving the field does: what was being composed stands as it is. */
function endComposition(field: HTMLElement | null): void {
  field?.blur();
  field?.focus();
}
