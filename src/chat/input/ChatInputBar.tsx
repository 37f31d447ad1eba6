import { Keyboard, Smile } from 'lucide-react';
import { type KeyboardEvent, useEffect, useRef, useState } from 'react';
import type { OutgoingContent } from '#/platform/chat/chatTypes';
import { IconLabelButton } from '#/widgets/controls/IconLabelButton';
import { PillButton } from '#/widgets/controls/PillButton';
import { useBusyAction } from '#/widgets/controls/useBusyAction';
import { EmojiPanel } from '#/widgets/emoji/EmojiPanel';
import { deleteAtCaret, insertAtCaret } from '#/widgets/input/editAtCaret';
import { useTextInput } from '#/widgets/input/useTextInput';
import { KeyboardBar } from '#/widgets/keyboard/KeyboardBar';
import { showTextToast } from '#/widgets/toast/toasts';
import { useViewModel } from '#/widgets/viewModel/hooks';
import type { ChatInputModel } from './ChatInputModel';
import styles from './chatInput.module.css';

/**
 * Resolves with true once the message stands in the list. Whoever gives this tells the person when
 * it doesn't come to that.
 */
export type SendMessage = (content: OutgoingContent) => Promise<boolean>;

interface ChatInputBarProps {
  model: ChatInputModel;
  send: SendMessage;
}

/** Stands at the lower end of a chat, below its messages. */
export function ChatInputBar({ model, send }: ChatInputBarProps) {
  const { panel } = useViewModel(model);
  const [value, setValue] = useState('');
  const field = useRef<HTMLTextAreaElement>(null);
  const { text, fieldProps } = useTextInput({ value, onChange: setValue });
  const [sendTypedText, isSending] = useBusyAction(async () => {
    if (!value.trim()) return showTextToast('不可输入空白消息');
    if (await send({ kind: 'txt', text: value })) setValue('');
  });

  useEffect(() => {
    if (panel !== 'keyboard') field.current?.blur();
  }, [panel]);

  function toggleEmoji() {
    model.togglePanel('stickers');
    if (model.panel === 'keyboard') field.current?.focus();
  }

  function handleKey(event: KeyboardEvent) {
    if (event.key !== 'Enter' || event.nativeEvent.isComposing) return;
    event.preventDefault();
    sendTypedText();
  }

  const edit = (change: (field: HTMLTextAreaElement) => void) => {
    if (field.current) change(field.current);
  };

  return (
    <KeyboardBar
      panel={
        panel === 'stickers' && (
          <EmojiPanel
            onEmoji={(emoji) => edit((target) => insertAtCaret(target, emoji))}
            onDelete={() => edit(deleteAtCaret)}
            onSend={sendTypedText}
          />
        )
      }
      onClosePanel={() => panel === model.panel && model.closeChatInputPanels()}
    >
      <div className={styles.bar}>
        <textarea
          {...fieldProps}
          ref={field}
          className={styles.field}
          rows={1}
          aria-label="消息"
          enterKeyHint="send"
          onKeyDown={handleKey}
          onFocus={() => model.setChatInputPanel('keyboard')}
          onBlur={() => model.panel === 'keyboard' && model.setChatInputPanel('none')}
        />
        <IconLabelButton
          icon={panel === 'stickers' ? <Keyboard size={26} /> : <Smile size={26} />}
          name={panel === 'stickers' ? '键盘' : '表情'}
          onClick={toggleEmoji}
        />
        {text.trim() && (
          <PillButton size="small" tone="dark" disabled={isSending} onClick={sendTypedText}>
            发送
          </PillButton>
        )}
      </div>
    </KeyboardBar>
  );
}
