/*
 * Shows the recent emoji and the full list as two grids, with a delete and a send key. It keeps no
 * text: each press goes to the parent through a callback. The recent emoji are read from the store
 * once, at mount. A chosen emoji is also stored, but it joins the recent row only when the panel
 * mounts again. If the store fails, the error is logged and the full grid still works.
 */
import { Delete } from 'lucide-react';
import { useEffect, useState } from 'react';
import styles from './emojiPanel.module.css';
import { emojis } from './emojis';
import { addRecentEmoji, loadRecentEmojis } from './recentEmojis';

interface EmojiPanelProps {
  /** Fills its parent by default. */
  height?: number;
  onEmoji: (emoji: string) => void;
  onDelete: () => void;
  onSend: () => void;
}

/** The emoji keyboard. The recent row is not reordered while the panel is open, so that nothing jumps. */
export function EmojiPanel({ height, onEmoji, onDelete, onSend }: EmojiPanelProps) {
  const [recents, setRecents] = useState<readonly string[]>([]);

  // The store may answer after the panel has unmounted; `isOpen` then drops the late list.
  useEffect(() => {
    let isOpen = true;
    loadRecentEmojis().then(
      (loaded) => isOpen && setRecents(loaded),
      (error) => console.debug('recent emoji are not available', error),
    );
    return () => {
      isOpen = false;
    };
  }, []);

  // The parent gets the emoji first, and the write isn't awaited, so typing doesn't wait for the
  // store.
  function choose(emoji: string) {
    onEmoji(emoji);
    addRecentEmoji(emoji).catch((error) => console.debug('recent emoji are not kept', error));
  }

  return (
    <div className={styles.panel} style={{ height }}>
      <div className={styles.content}>
        {recents.length > 0 && <EmojiGrid title="最近使用" emojis={recents} onChoose={choose} />}
        <EmojiGrid title="全部表情" emojis={emojis} onChoose={choose} />
      </div>
      <div className={styles.fade} />
      <div className={styles.keys}>
        <button type="button" aria-label="删除" onClick={onDelete}>
          <Delete size={24} strokeWidth={1.8} aria-hidden />
        </button>
        <button type="button" className={styles.send} onClick={onSend}>
          发送
        </button>
      </div>
    </div>
  );
}

interface EmojiGridProps {
  /**
   * Serves both as the visible heading and as the accessible name of the section.
   */
  title: string;
  emojis: readonly string[];
  onChoose: (emoji: string) => void;
}

function EmojiGrid({ title, emojis, onChoose }: EmojiGridProps) {
  return (
    <section aria-label={title}>
      <h3 className={styles.title}>{title}</h3>
      <div className={styles.grid}>
        {emojis.map((emoji, place) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: the order is fixed, and an emoji may be listed twice
          <button key={place} type="button" onClick={() => onChoose(emoji)}>
            {emoji}
          </button>
        ))}
      </div>
    </section>
  );
}
