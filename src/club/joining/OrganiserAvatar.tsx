import { Avatar } from '#/widgets/people/Avatar';
import styles from './organiserAvatar.module.css';

interface OrganiserAvatarProps {
  /** The club's logo: the organiser speaks for it. */
  url: string | undefined;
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
