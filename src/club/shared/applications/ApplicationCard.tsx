/*
 * Renders one application as a card: the other side on top, then the outcome with its date, the
 * message and the caller's buttons. The same card serves the applicant and the club, since the
 * caller picks the name, the picture and the message. The skeleton reuses the card's styles, so a
 * change to them affects both.
 */
import type { Timestamp } from '@bufbuild/protobuf/wkt';
import type { ReactNode } from 'react';
import type { ClubMemberState } from '#/proto/gen/peltra/club_member_pb';
import { DateDisplayFormat, formatDateWithPattern, readTime } from '#/widgets/format/dateTime';
import { Avatar } from '#/widgets/people/Avatar';
import { Skeleton, SkeletonText } from '#/widgets/stateViews/Skeleton';
import styles from './applicationCard.module.css';
import { nameOutcome } from './describeApplication';

interface ApplicationCardProps {
  /**
   * Only the state and the time are needed, so any message type with these two fields fits.
   * Without a time the card shows no date.
   */
  application: { state: ClubMemberState; createdAt?: Timestamp | undefined };
  /** The other side: the club for an applicant, the applicant for the club. */
  name: string | undefined;
  /**
   * Required but possibly undefined: a caller must pass it even when it has no picture.
   */
  avatarUrl: string | undefined;
  onOpen: () => unknown;
  message: string;
  /** Buttons for the application. */
  children?: ReactNode;
}

/** An application to a club, with its outcome. */
export function ApplicationCard({
  application,
  name,
  avatarUrl,
  onOpen,
  message,
  children,
}: ApplicationCardProps) {
  const time = readTime(application.createdAt);
  return (
    <article className={styles.card}>
      <button type="button" className={styles.other} onClick={onOpen}>
        <Avatar url={avatarUrl} size={36} />
        <span>{name}</span>
      </button>
      <div className={styles.outcome}>
        <h2>{nameOutcome(application)}</h2>
        {time && <time>{formatDateWithPattern(time, DateDisplayFormat.medium)}</time>}
      </div>
      {message && <p className={styles.message}>{message}</p>}
      {children}
    </article>
  );
}

/**
 * Exported so that a list of real cards can use the same gap as the skeleton.
 */
export const applicationGap = 12;

/**
 * Stands in for four cards. It keeps the order of a real card, but has no place for a date or
 * buttons.
 */
export function ApplicationsSkeleton({ className }: { className: string | undefined }) {
  return (
    <Skeleton className={className} count={4} gap={applicationGap}>
      <div className={styles.card}>
        <div className={styles.other}>
          <Avatar url={undefined} size={36} />
          <SkeletonText width={140} />
        </div>
        <div className={styles.outcome}>
          <SkeletonText width={64} />
        </div>
        <div className={styles.message}>
          <SkeletonText width="80%" />
        </div>
      </div>
    </Skeleton>
  );
}
