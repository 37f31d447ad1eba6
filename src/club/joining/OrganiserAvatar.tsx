/*
 * Draws a club's logo as an avatar with a fixed organiser label next to it.
 */
import { Avatar } from '#/widgets/people/Avatar';
import styles from './organiserAvatar.module.css';

interface OrganiserAvatarProps {
  /** The address of the club's logo. */
  url: string | undefined;
  /**
   * Applies to the avatar alone. The label gets no size from here.
   */
  size: number;
}

export function OrganiserAvatar({ url, size }: OrganiserAvatarProps) {
  return (
    <span className={styles.organiser}>
      <Avatar url={url} size={size} />
      <span className={styles.badge}>主理人</span>
    </span>
  );
}
