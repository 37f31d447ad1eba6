/*
 * Connects an emoji panel to a small text that grows with each choice, loses its last emoji on
 * delete and is shown as a toast on send.
 */
import { useState } from 'react';
import { userKeyValueCache } from '#/data/stores/keyValueCache';
import { EmojiPanel } from '#/widgets/emoji/EmojiPanel';
import { showTextToast } from '#/widgets/toast/toasts';
import styles from './gallery.module.css';

userKeyValueCache.openKeyValueBox('gallery');

function Chat() {
  // One entry per emoji, because an emoji can span several UTF-16 units; dropping the last entry
  // removes it whole.
  const [text, setText] = useState<readonly string[]>([]);
  return (
    <>
      <output>{text.join('') || '选一个表情'}</output>
      <div className={styles.wide}>
        <EmojiPanel
          height={400}
          onEmoji={(emoji) => setText([...text, emoji])}
          onDelete={() => setText(text.slice(0, -1))}
          onSend={() => showTextToast(text.join('') || '没有内容')}
        />
      </div>
    </>
  );
}

export const examples = { EmojiPanel: <Chat /> };
