/*
 * Lays out the chat's input bar: a voice toggle, the text field or the hold-to-talk button, an
 * emoji toggle, and a button that either sends or opens more actions. `ChatInputModel` decides
 * which panel is open, and `useMessageField` holds the text. Focus and panel follow each other:
 * focusing the field opens the keyboard panel, and choosing another panel blurs the field.
 * Handlers therefore read `model.panel`, which is current, where the rendered `panel` may be
 * outdated.
 */
import { AudioLines, CirclePlus, Keyboard, Smile } from 'lucide-react';
import { type PointerEvent, type ReactNode, useEffect } from 'react';
import { useBackGuard } from '#/navigation/pageHooks';
import { IconLabelButton } from '#/widgets/controls/IconLabelButton';
import { EmojiPanel } from '#/widgets/emoji/EmojiPanel';
import { KeyboardBar } from '#/widgets/keyboard/KeyboardBar';
import { requestAppPermissions } from '#/widgets/permission/appPermissions';
import { useViewModel } from '#/widgets/viewModel/hooks';
import type { ChatInputModel, ChatInputPanel } from './ChatInputModel';
import styles from './chatInput.module.css';
import { MorePanel, morePanelHeight } from './media/MorePanel';
import type { SendMessage } from './sendMessage';
import { useMessageField } from './useMessageField';
import { HoldToTalkButton } from './voice/HoldToTalkButton';

interface ChatInputBarProps {
  conversationId: string;
  model: ChatInputModel;
  send: SendMessage;
}

/** The bar below the messages of a chat. */
export function ChatInputBar({ conversationId, model, send }: ChatInputBarProps) {
  const { panel } = useViewModel(model);
  const message = useMessageField(conversationId, send);
  const { field } = message;
  const isSpeaking = panel === 'voice';
  // Typed text stays unsent while speaking: the button for more actions takes the place of the
  // send button.
  const canSend = message.hasText && !isSpeaking;

  useEffect(() => {
    // The model has already changed when this blurs the field, so `onBlur` no longer sees
    // 'keyboard' and leaves the new panel open.
    if (panel !== 'keyboard') field.current?.blur();
  }, [panel, field]);

  // Toggling the open voice panel leads to 'none', so the first step back ends speaking and does
  // not leave the chat.
  useBackGuard(() => model.togglePanel('voice'), isSpeaking, { isForSystemBack: true });

  /** Synchronous: phones open the keyboard only during the tap itself. */
  function togglePanel(wanted: ChatInputPanel) {
    model.togglePanel(wanted);
    // If the emoji were opened while typing, a second tap makes the model return to 'keyboard',
    // and the field needs the focus again. Waiting for a render would be too late.
    if (model.panel === 'keyboard') field.current?.focus();
  }

  async function toggleVoice() {
    // Blurring first closes the keyboard panel through `onBlur`, before a permission prompt can
    // appear. If permission is refused, the bar stays closed.
    field.current?.blur();
    // Switching back from voice skips the request, since `isSpeaking` already decides it.
    const canSpeak = isSpeaking || (await requestAppPermissions(['microphone'])).allGranted;
    if (canSpeak) model.togglePanel('voice');
  }

  /** Does nothing when typing has closed the panel already. */
  function closePanel() {
    // `panel` is the one this render showed. If a tap on the field has switched the model from
    // 'stickers' to 'keyboard', the two differ and the keyboard stays.
    if (model.panel === panel) model.closeChatInputPanels();
  }

  // For 'none', 'voice' and 'keyboard' the `panel` prop is false. Only the extra actions set a
  // height of their own.
  return (
    <KeyboardBar
      panel={
        (panel === 'stickers' && (
          <EmojiPanel
            onEmoji={message.insertAtCursor}
            onDelete={message.deleteBackward}
            onSend={message.sendTypedText}
          />
        )) ||
        (panel === 'extraActions' && <MorePanel send={send} />)
      }
      panelHeight={panel === 'extraActions' ? morePanelHeight : undefined}
      onClosePanel={closePanel}
    >
      <div className={styles.bar} onPointerDown={keepFocus}>
        <ModeButton
          icon={isSpeaking ? <Keyboard /> : <AudioLines />}
          name={isSpeaking ? '键盘' : '语音'}
          onClick={toggleVoice}
        />
        {isSpeaking ? (
          <HoldToTalkButton send={send} />
        ) : (
          <label className={styles.place}>
            <textarea
              {...message.fieldProps}
              ref={field}
              className={styles.field}
              rows={1}
              aria-label="消息"
              enterKeyHint="send"
              onFocus={() => model.setChatInputPanel('keyboard')}
              onBlur={() => model.panel === 'keyboard' && model.closeChatInputPanels()}
            />
          </label>
        )}
        <ModeButton
          icon={panel === 'stickers' ? <Keyboard /> : <Smile />}
          name={panel === 'stickers' ? '键盘' : '表情'}
          onClick={() => togglePanel('stickers')}
        />
        <div className={styles.action} data-sends={canSend}>
          {canSend ? (
            <button
              type="button"
              className={styles.send}
              aria-busy={message.isSending}
              onClick={message.sendTypedText}
            >
              发送
            </button>
          ) : (
            <ModeButton
              icon={<CirclePlus />}
              name="更多"
              onClick={() => togglePanel('extraActions')}
            />
          )}
        </div>
      </div>
    </KeyboardBar>
  );
}

/** Keeps the focus in the text field, so that the keyboard stays open. */
function keepFocus(event: PointerEvent): void {
  // The field itself is exempt, so that a tap can still focus it and place the cursor.
  if (!(event.target instanceof HTMLTextAreaElement)) event.preventDefault();
}

interface ModeButtonProps {
  icon: ReactNode;
  name: string;
  onClick: () => unknown;
}

function ModeButton(props: ModeButtonProps) {
  return <IconLabelButton {...props} className={styles.mode} />;
}
