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

const maxTextLength = 500;

/** The text field of a chat. The text stays until its message is in the list. */
export function useMessageField(conversationId: string, send: SendMessage) {
  const { text: value, latest, change } = useKeptText(conversationId);
  const field = useRef<HTMLTextAreaElement>(null);
  /** Sent text that is still in the field: it can't be removed while an input method composes after it. */
  const leftover = useRef('');
  /** The text at each press of "send" whose message isn't in the list yet. */
  const pressed = useRef<string[]>([]);

  useContentHeight(field);
  const { text, isComposing, fieldProps } = useTextInput({
    value,
    onChange: change,
    filter: dropLeftover,
    maxLength: maxTextLength,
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
      // A second press on the same text sends nothing.
      pressed.current = later
        .map((text) => dropStart(text, typed))
        .filter((text) => !isBlankText(text));
    }
  });

  /** Queues the text when the message before is still being stored. */
  function sendTypedText() {
    if (isComposing()) endComposition(field.current);
    const typed = field.current?.value ?? '';
    if (isBlankText(typed)) return showTextToast('不可输入空白消息');
    pressed.current.push(typed);
    void sendPressed();
  }

  /** Removes sent text from the start of `part`, the text before the caret first. */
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

/** Restores the text after a reload, a killed app or an ended session. */
function useKeptText(conversationId: string) {
  const [draft] = useState(() => new PersonalDraft<string>('chat_texts', conversationId));
  const [text, setText] = useState('');
  const latest = useRef(text);

  useEffect(() => {
    draft.read().then((kept) => {
      // Text that was typed meanwhile is newer.
      if (!kept || latest.current) return;
      latest.current = kept;
      setText(kept);
    });
  }, [draft]);

  /** Also called after the page has closed: sent text must not come back. */
  function change(next: string) {
    latest.current = next;
    setText(next);
    void (next ? draft.keep(next) : draft.forget());
  }

  return { text, latest, change };
}

/** Safari ends the composition before its `keydown`, which has only the key code 229 then. */
function isForInputMethod({ isComposing, keyCode }: globalThis.KeyboardEvent): boolean {
  return isComposing || keyCode === 229;
}

/** Ends a running composition and keeps its text, as a blur does. */
function endComposition(field: HTMLElement | null): void {
  field?.blur();
  field?.focus();
}
