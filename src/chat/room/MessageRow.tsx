/*
 * Draws one line of a chat: the time if wanted, and then either a group tip or a person's message
 * with avatar, name and bubble. Beside the bubble stands the sending status for own messages, or
 * the unheard dot for voice messages of others. A failed message can be sent again from here
 * through the room's message list. The skeleton uses the same row layout while the messages load.
 */
import { CircleAlert } from 'lucide-react';
import { useEffect, useState } from 'react';
import type { ChatMessage } from '#/platform/chat/chatTypes';
import { getService } from '#/services/locator';
import { UserProfileStore } from '#/services/userProfileStore';
import { showConfirmDialog } from '#/widgets/dialog/confirmDialog';
import { formatRelativeTime } from '#/widgets/format/dateTime';
import { AppImage } from '#/widgets/image/AppImage';
import { Avatar } from '#/widgets/people/Avatar';
import { LoadingAnimation } from '#/widgets/stateViews/LoadingView';
import { Skeleton } from '#/widgets/stateViews/Skeleton';
import { openProfileOfChatUser } from '../shared/openProfileOfChatUser';
import type { ChatRoomViewModel } from './ChatRoomViewModel';
import { describeGroupTips } from './groupTipsText';
import { MessageBubble, UnheardDot } from './MessageBubble';
import styles from './messageRow.module.css';

/**
 * Shared by the avatar and its placeholder, so the rows keep their shape when the messages replace
 * the skeleton.
 */
const faceSize = 40;
/** "Sending" is shown after this time only. */
const quietSendingMs = 10_000;

export interface MessageRowProps {
  message: ChatMessage;
  /** True if the time is shown above the message. */
  hasTime: boolean;
  /** The same object for the whole day. The next one turns "上午09:30" into "昨天 上午09:30". */
  today: Date;
  room: ChatRoomViewModel;
}

/**
 * A group tip is handled here and gets neither avatar nor bubble, so MessageBubble isn't asked to
 * draw it.
 */
export function MessageRow({ message, hasTime, today, room }: MessageRowProps) {
  const { content, time } = message;
  return (
    <>
      {hasTime && <time className={styles.time}>{formatRelativeTime(new Date(time), today)}</time>}
      {content.kind === 'groupTips' ? (
        <p className={styles.tips}>{describeGroupTips(content.tips)}</p>
      ) : (
        <PersonsMessage message={message} room={room} />
      )}
    </>
  );
}

function PersonsMessage({ message, room }: Pick<MessageRowProps, 'message' | 'room'>) {
  const { sender, content } = message;
  const isOwn = sender.userId === room.list.ownId;
  // Only accepted messages carry the name and the picture of their sender.
  const profile = isOwn ? getService(UserProfileStore).getCurrentUserProfile() : undefined;
  // The || skips an empty nickname as well. For other people there is no profile to fall back on,
  // so a missing nickname gives an empty name.
  const name = sender.nickname || profile?.nickname || '';
  return (
    <div className={styles.row} data-own={isOwn || undefined}>
      <button
        type="button"
        className={styles.face}
        aria-label={`${name}的主页`}
        onClick={() => openProfileOfChatUser(sender.userId)}
      >
        <Avatar url={sender.faceUrl || profile?.avatarUrl} size={faceSize} />
      </button>
      <div className={styles.column}>
        {room.isGroup && <p className={styles.name}>{name}</p>}
        <div className={styles.said}>
          <MessageBubble message={message} isOwn={isOwn} room={room} />
          {isOwn && <SendingStatus message={message} room={room} />}
          {!isOwn && content.kind === 'audio' && (
            <UnheardDot message={message} voices={room.voices} />
          )}
        </div>
      </div>
    </div>
  );
}

/** For an own message that is being sent or was refused. */
function SendingStatus({ message, room }: Pick<MessageRowProps, 'message' | 'room'>) {
  const { status } = message;
  // Called before the returns below, since React needs the same hooks in the same order on each
  // render.
  const isSlow = useIsSlow(message);

  async function offerToResend() {
    const answer = await showConfirmDialog('是否重新发送该消息');
    // With any other answer, the message stays failed and can be tapped again.
    if (answer === 'right') await room.list.resend(message);
  }

  if (status === 'failed') {
    return (
      <button
        type="button"
        className={styles.status}
        aria-label="没有发送成功，重新发送"
        onClick={offerToResend}
      >
        <CircleAlert size={20} />
      </button>
    );
  }
  // An upload shows the animation at once, plain sending only when it is slow.
  if (status !== 'uploading' && !isSlow) return null;
  return (
    <span className={styles.status} role="status" aria-label="发送中">
      <LoadingAnimation />
    </span>
  );
}

function useIsSlow({ status, time }: ChatMessage): boolean {
  const [isSlow, setIsSlow] = useState(false);
  useEffect(() => {
    // Takes back the mark of an earlier state, so the animation ends when a slow message is
    // delivered.
    setIsSlow(false);
    if (status !== 'sending') return;
    // Counts from the time of the message and not from the drawing of the row, which may be
    // mounted late or again. A row drawn 4 seconds after sending waits 6,000 ms more. For a
    // message 12 seconds old the delay is negative, and the timer fires without waiting.
    const timer = setTimeout(() => setIsSlow(true), time + quietSendingMs - Date.now());
    // Otherwise the timer could still fire after the message was delivered, and mark it as slow.
    return () => clearTimeout(timer);
  }, [status, time]);
  return isSlow;
}

/**
 * The widths are also the React keys of the rows, so no two may be equal.
 */
const awaitedWidths = [180, 120, 200, 90, 160, 140, 210];

/** The placeholder of a conversation. */
export function MessageRowsSkeleton() {
  // Of the places 0 to 6, 1 and 4 are drawn as own messages, so the placeholder looks like a talk
  // between two sides.
  return (
    <Skeleton className={styles.skeleton}>
      {awaitedWidths.map((width, place) => (
        <div key={width} className={styles.row} data-own={place % 3 === 1 || undefined}>
          <AppImage src={undefined} width={faceSize} height={faceSize} radius="circle" />
          <div className={styles.column}>
            <span className={styles.awaited} style={{ width }} />
          </div>
        </div>
      ))}
    </Skeleton>
  );
}
