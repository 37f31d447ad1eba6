/*
 * A small chat whose writing bar can swap the keyboard for a panel. `panel` says which one is
 * open, if any, and both the keyboard and the emoji panel change the same text, which `send` moves
 * into the messages. The emoji panel works on the text area's element through a ref, because the
 * caret belongs to the element and not to React state.
 */
import { CirclePlus, Keyboard, Smile } from 'lucide-react';
import { useRef, useState } from 'react';
import { appKeyValueCache, userKeyValueCache } from '#/data/stores/keyValueCache';
import { IconLabelButton } from '#/widgets/controls/IconLabelButton';
import { Page } from '#/widgets/controls/Page';
import { EmojiPanel } from '#/widgets/emoji/EmojiPanel';
import { deleteAtCaret, insertAtCaret } from '#/widgets/input/editAtCaret';
import { TextArea } from '#/widgets/input/TextArea';
import { KeyboardBar } from '#/widgets/keyboard/KeyboardBar';
import styles from './gallery.module.css';

// Both calls run while the module loads, and so before Chat first renders.
appKeyValueCache.openKeyValueBox('gallery app');
userKeyValueCache.openKeyValueBox('gallery');

type Panel = 'emoji' | 'more';

/** Two panels replace the keyboard: the emoji at its height, and a lower one. */
export default function Chat() {
  const [text, setText] = useState('');
  const [messages, setMessages] = useState<readonly string[]>(['明天几点集合？', '七点，地铁口见']);
  // Undefined means that no panel is open.
  const [panel, setPanel] = useState<Panel>();
  const field = useRef<HTMLTextAreaElement>(null);

  // A second tap on the same button only focuses the field; the state is cleared through
  // `onClosePanel` of the bar. A tap on the other button goes straight from one panel to the
  // other.
  function toggle(wanted: Panel) {
    if (panel === wanted) field.current?.focus();
    else setPanel(wanted);
  }

  // Empty text adds no message. The list is copied and not changed in place, since React compares
  // the arrays to see a change.
  function send() {
    if (text) setMessages([...messages, text]);
    setText('');
  }

  // The ref is null while the field is not mounted, and then the edit is dropped.
  const edit = (change: (field: HTMLTextAreaElement) => void) => {
    if (field.current) change(field.current);
  };

  // Both panels are described on each render, but only the chosen one is handed to the bar and
  // mounted.
  const panels = {
    emoji: (
      <EmojiPanel
        onEmoji={(emoji) => edit((target) => insertAtCaret(target, emoji))}
        onDelete={() => edit(deleteAtCaret)}
        onSend={send}
      />
    ),
    more: <p className={styles.search}>照片、拍摄、视频</p>,
  };

  // `panel && panels[panel]` stays undefined while nothing is open. Only 'more' sets a height of
  // its own, 124; for the emoji panel the height is left to the bar.
  return (
    <Page title="KeyboardBar">
      <ul className={styles.messages} data-scrolls>
        {messages.map((message, place) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: messages are only added, and two may be alike
          <li key={place}>{message}</li>
        ))}
      </ul>
      <KeyboardBar
        panel={panel && panels[panel]}
        panelHeight={panel === 'more' ? 124 : undefined}
        onClosePanel={() => setPanel(undefined)}
      >
        <div className={styles.writing}>
          <TextArea
            ref={field}
            value={text}
            onChange={setText}
            maxLength={20}
            rows={1}
            placeholder="说点什么"
            aria-label="消息"
          />
          <IconLabelButton
            icon={panel === 'emoji' ? <Keyboard size={26} /> : <Smile size={26} />}
            name={panel === 'emoji' ? '键盘' : '表情'}
            onClick={() => toggle('emoji')}
          />
          <IconLabelButton
            icon={<CirclePlus size={26} />}
            name="更多"
            onClick={() => toggle('more')}
          />
        </div>
      </KeyboardBar>
    </Page>
  );
}

export const widgets = ['KeyboardBar', 'insertAtCaret', 'deleteAtCaret'];
