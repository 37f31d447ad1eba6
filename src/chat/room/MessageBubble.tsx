/*
 * Draws the content of a chat message: text, picture, video, voice or card, and a hint for what
 * has no bubble. MessageBubble chooses by the kind of the content and passes on the parts that the
 * chosen bubble needs. A media bubble reads the room's message list when it is tapped. The voice
 * bubble and the dot for unheard messages follow the room's VoiceQueue, which owns the playing and
 * heard state, so the bubbles keep none of it themselves.
 */
import { type ReactNode, useEffect } from 'react';
import type { ChatMessage, MessageCard, MessageContent } from '#/platform/chat/chatTypes';
import { playHaptic } from '#/platform/haptics/haptics';
import { getMediaDisplaySource, getMediaDisplayThumb } from '#/platform/media/mediaItem';
import { useLongPress } from '#/widgets/gesture/useLongPress';
import { AppImage } from '#/widgets/image/AppImage';
import { fitThumbnailSize } from '#/widgets/image/fitThumbnailSize';
import { formatPlayTime } from '#/widgets/media/formatPlayTime';
import { openMediaViewer } from '#/widgets/media/openMediaViewer';
import { PlayBadge } from '#/widgets/media/PlayBadge';
import { EmojiText } from '#/widgets/text/EmojiText';
import { copyText } from '#/widgets/toast/copyText';
import { showTextToast } from '#/widgets/toast/toasts';
import { useViewModelValue } from '#/widgets/viewModel/hooks';
import type { ChatRoomViewModel } from './ChatRoomViewModel';
import styles from './messageBubble.module.css';
import { toMediaItem } from './messageMedia';
import type { VoiceQueue } from './VoiceQueue';
import { voiceBubbleWidth } from './voiceBubbleWidth';

interface BubbleProps {
  message: ChatMessage;
  isOwn: boolean;
  room: ChatRoomViewModel;
}

/** The content of a message by its kind. */
export function MessageBubble({ message, isOwn, room }: BubbleProps) {
  const { content } = message;
  switch (content.kind) {
    case 'txt':
      return <TextBubble text={content.text} isOwn={isOwn} />;
    case 'image':
    case 'video':
      return <MediaBubble message={message} content={content} room={room} />;
    case 'audio':
      return (
        <VoiceBubble
          message={message}
          seconds={content.seconds}
          isOwn={isOwn}
          voices={room.voices}
        />
      );
    case 'custom':
      // A custom message without a card gets the same hint as a kind without a bubble.
      if (content.card) return <CardBubble card={content.card} isOwn={isOwn} />;
      return <UnsupportedBubble isOwn={isOwn} />;
    default:
      // A new kind fails here until it has a bubble.
      content.kind satisfies 'file' | 'location' | 'sticker' | 'merger' | 'groupTips';
      return <UnsupportedBubble isOwn={isOwn} />;
  }
}

function UnsupportedBubble({ isOwn }: { isOwn: boolean }) {
  // React would write a false value as data-own="false", which an attribute selector for data-own
  // still matches. With undefined, the attribute is left out. The text, card and voice bubbles do
  // the same.
  return (
    <button
      type="button"
      className={`${styles.bubble} ${styles.text} ${styles.unsupported}`}
      data-own={isOwn || undefined}
      onClick={() => showTextToast('请使用最新版查看消息！')}
    >
      暂不支持的消息类型
    </button>
  );
}

function TextBubble({ text, isOwn }: { text: string; isOwn: boolean }) {
  // Holding copies the text as it was sent, not what EmojiText draws from it.
  const longPress = useLongPress(() => {
    playHaptic('light');
    void copyText(text, '内容已复制');
  });
  return (
    <div
      {...longPress}
      className={`${styles.bubble} ${styles.text}`}
      data-own={isOwn || undefined}
      data-copied-when-held
    >
      <EmojiText text={text} isWhole />
    </div>
  );
}

function CardBubble({ card, isOwn }: { card: MessageCard; isOwn: boolean }) {
  return (
    <div className={`${styles.bubble} ${styles.card}`} data-own={isOwn || undefined}>
      <AppImage src={card.image} className={styles.cardPicture} shownWidth={240} />
      <h3 className={styles.cardTitle}>{card.title}</h3>
      <p className={styles.cardText}>{card.description}</p>
    </div>
  );
}

interface MediaBubbleProps {
  message: ChatMessage;
  content: Extract<MessageContent, { kind: 'image' | 'video' }>;
  room: ChatRoomViewModel;
}

function MediaBubble({ message, content, room }: MediaBubbleProps) {
  // May be empty. Then the bubble keeps its size but has no picture, and openViewer leaves the
  // message out.
  const item = toMediaItem(content);
  const isVideo = content.kind === 'video';
  const source = item && (isVideo ? getMediaDisplayThumb(item) : getMediaDisplaySource(item));
  // Computed from the size in the message and not from the loaded picture, so the bubble has its
  // final size at once and the list doesn't shift later.
  const { width, height } = fitThumbnailSize(content.width, content.height);

  /** Opens the viewer with all loaded pictures and videos of the conversation, oldest first, at the tapped one. */
  function openViewer(thumbnail: Element) {
    // Read on the tap and not while drawing, so messages that were loaded since then are included.
    const messages = room.list.viewState.data?.items ?? [];
    // The list holds the newest message first and must keep that order, so this reverses a copy.
    // Items without media drop out through the empty array. Example: m3 (image), m2 (text), m1
    // (video) become m1, m3.
    const media = messages.toReversed().flatMap(({ id, content }) => {
      const isShown = content.kind === 'image' || content.kind === 'video';
      const item = isShown && toMediaItem(content);
      return item ? { id, item } : [];
    });
    // Searched by id, because the place among the media differs from the place in the list: m3 in
    // the example is at 0 there and at 1 here. If the tapped message has no media item, the result
    // is -1, and the viewer opens at 0 instead.
    const index = media.findIndex(({ id }) => id === message.id);
    console.debug(`browse index: ${index}`);
    openMediaViewer(
      media.map(({ item }) => item),
      Math.max(0, index),
      thumbnail,
    );
  }

  return (
    <button
      type="button"
      className={styles.media}
      style={{ width, height }}
      aria-label={isVideo ? '播放视频' : '查看图片'}
      onClick={({ currentTarget }) => openViewer(currentTarget)}
    >
      <AppImage src={source} width={width} height={height} className={styles.picture} />
      {isVideo && (
        <>
          <PlayBadge size={40} />
          <span className={styles.duration}>{formatPlayTime(content.seconds)}</span>
        </>
      )}
    </button>
  );
}

interface VoiceBubbleProps {
  message: ChatMessage;
  seconds: number;
  isOwn: boolean;
  voices: VoiceQueue;
}

function VoiceBubble({ message, seconds, isOwn, voices }: VoiceBubbleProps) {
  // Selects the comparison and not the id, so the value changes only for the message that starts
  // and the one that stops.
  const isPlaying = useViewModelValue(voices, ({ playingId }) => playingId === message.id);
  // One button does both, since VoiceQueue.play stops the message that is already playing.
  return (
    <button
      type="button"
      className={`${styles.bubble} ${styles.voice}`}
      style={{ width: voiceBubbleWidth(seconds) }}
      data-own={isOwn || undefined}
      data-playing={isPlaying || undefined}
      aria-label={`${isPlaying ? '停止' : '播放'}语音，${seconds}秒`}
      onClick={() => voices.play(message)}
    >
      <VoiceIcon />
      {`${seconds}"`}
    </button>
  );
}

/** A dot and two sound waves. The waves are animated while the message plays. */
function VoiceIcon(): ReactNode {
  return (
    <svg className={styles.voiceIcon} viewBox="0 0 24 24" width={24} height={24} aria-hidden="true">
      <path d="M7 12h.01" />
      <path d="M10.5 8.5a5 5 0 0 1 0 7" />
      <path d="M14 5.5a9.2 9.2 0 0 1 0 13" />
    </svg>
  );
}

/** Marks a voice message that wasn't played on this phone. */
export function UnheardDot({ message, voices }: { message: ChatMessage; voices: VoiceQueue }) {
  // Stays false until the local note is read, so a message that was heard earlier doesn't flash a
  // dot.
  const hasDot = useViewModelValue(voices, (queue) => queue.hasDot(message));
  // A new object for the same message runs this again, but readNote does nothing for an id it
  // knows. The void keeps the promise from being returned to React, which expects a cleanup
  // function or nothing.
  useEffect(() => void voices.readNote(message), [voices, message]);
  return hasDot && <i className={styles.dot} role="img" aria-label="未听" />;
}
