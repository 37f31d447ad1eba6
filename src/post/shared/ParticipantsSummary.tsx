/*
 * Shows who takes part in a post, looked up by post id in the shared `participantsSummaries`
 * cache.
 */
import { AvatarStack } from '#/widgets/people/AvatarStack';
import { useAnswerOf } from '#/widgets/viewModel/AnswerCache';
import { participantsSummaries } from './campaignFacts';
import styles from './participantsSummary.module.css';

interface ParticipantsSummaryProps {
  postId: string;
  avatarSize: number;
}

/** Avatars of some participants, and the total number. Empty until loaded. */
export function ParticipantsSummary({ postId, avatarSize }: ParticipantsSummaryProps) {
  const summary = useAnswerOf(participantsSummaries, postId);
  // The minimum height reserves the room of the avatars before the answer is there. A summary with
  // empty content gets the inviting text instead.
  return (
    <span className={styles.summary} style={{ minHeight: avatarSize }}>
      {summary && (
        <>
          <AvatarStack urls={summary.avatarUrls} size={avatarSize} overlap={8} />
          <span className={styles.text}>{summary.content || '快来一起玩吧~'}</span>
        </>
      )}
    </span>
  );
}
