/*
 * Draws a filled play icon at half the badge's size: the default 28 pixels hold one of 14.
 */
import { Play } from 'lucide-react';
import styles from './mediaTiles.module.css';

/** Marks the thumbnail of a video. */
export function PlayBadge({ size = 28 }: { size?: number }) {
  return (
    <span className={styles.playBadge} style={{ width: size, height: size }}>
      <Play size={size / 2} fill="currentColor" />
    </span>
  );
}
