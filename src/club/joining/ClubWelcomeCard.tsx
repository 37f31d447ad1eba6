/*
 * Draws the greeting for a user who has just joined a club, which `joinClub` shows as the content
 * of a toast.
 */
import type { UserBaseProfile } from '#/proto/gen/peltra/person_pb';
import { getService } from '#/services/locator';
import { UserProfileStore } from '#/services/userProfileStore';
import { OutlinedText } from '#/widgets/text/OutlinedText';
import styles from './clubWelcomeCard.module.css';
import { OrganiserAvatar } from './OrganiserAvatar';

interface ClubWelcomeCardProps {
  /**
   * Undefined for a club without a profile. The card then shows an empty name between the
   * quotation marks.
   */
  club: Pick<UserBaseProfile, 'nickname' | 'avatarUrl'> | undefined;
  /** The user's number among the members, from 1. */
  memberIndex: number;
}

export function ClubWelcomeCard({ club, memberIndex }: ClubWelcomeCardProps) {
  // Falls back to an empty name without a current profile. The sentence still gives the number,
  // such as 第12位成员 for index 12.
  const nickname = getService(UserProfileStore).getCurrentUserProfile()?.nickname ?? '';
  return (
    <div className={styles.card}>
      <OrganiserAvatar url={club?.avatarUrl} size={56} />
      <OutlinedText
        text={`让我们热烈欢迎${nickname}成为「${club?.nickname ?? ''}」第${memberIndex}位成员 ~`}
      />
    </div>
  );
}
