/*
 * Shows one comment as a button, so that a tap anywhere on it starts a reply. Text, photo and time
 * are left out when they are missing. The parent decides which comment is sought, and the row
 * scrolls itself into view.
 */
import { useEffect, useRef } from 'react';
import type { Comment } from '#/proto/gen/peltra/comment_pb';
import { formatRelativeTime, readTime } from '#/widgets/format/dateTime';
import { AppImage } from '#/widgets/image/AppImage';
import { previewOf } from '#/widgets/media/thumbnails';
import { Avatar } from '#/widgets/people/Avatar';
import styles from './reports.module.css';

interface CommentRowProps {
  comment: Comment;
  /** Scrolls the comment into view. */
  isSought: boolean;
  /** Called when the user wants to reply. */
  onTap: () => void;
}

export function CommentRow({ comment, isSought, onTap }: CommentRowProps) {
  const { author, createTime, content, repliedUserNickname, objectInfo } = comment;
  const row = useRef<HTMLButtonElement>(null);
  // Runs after mounting and when isSought changes, not on each render, so the user can scroll away
  // while it remains true. With "nearest", a row that is fully visible doesn't move.
  useEffect(() => {
    if (isSought) row.current?.scrollIntoView({ block: 'nearest', behavior: 'smooth' });
  }, [isSought]);
  return (
    <button ref={row} type="button" className={styles.comment} onClick={onTap}>
      <Avatar url={author?.avatarUrl} size={32} />
      <NameAndTime name={author?.nickname} time={readTime(createTime)} />
      {(content || repliedUserNickname) && (
        <span className={styles.text}>
          {repliedUserNickname && <span>{`回复: ${repliedUserNickname} `}</span>}
          {content}
        </span>
      )}
      {objectInfo && (
        <AppImage src={previewOf(objectInfo)} alt="照片" width={84} height={84} radius={4} />
      )}
    </button>
  );
}

/**
 * The relative time is worked out against the clock while rendering, so it doesn't advance until
 * the next render.
 */
export function NameAndTime({ name, time }: { name: string | undefined; time: Date | undefined }) {
  return (
    <span className={styles.who}>
      <strong>{name}</strong>
      {time && <span>{formatRelativeTime(time, new Date())}</span>}
    </span>
  );
}
