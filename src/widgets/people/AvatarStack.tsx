import { Avatar } from './Avatar';
import styles from './people.module.css';

interface AvatarStackProps {
  urls: readonly string[];
  size: number;
  /** How many pixels an avatar covers of the one before it. */
  overlap: number;
}

/** More would cover the text beside them. */
const maxAvatars = 5;

export function AvatarStack({ urls, size, overlap }: AvatarStackProps) {
  if (urls.length === 0) return null;
  return (
    <span className={styles.stack}>
      {urls.slice(0, maxAvatars).map((url, i) => (
        <Avatar
          // biome-ignore lint/suspicious/noArrayIndexKey: people without a picture share one address
          key={i}
          url={url}
          size={size}
          className={styles.stacked}
          style={i > 0 ? { marginInlineStart: -overlap } : undefined}
        />
      ))}
    </span>
  );
}
