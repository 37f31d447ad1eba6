import styles from './petArt.module.css';
import type { VitalityStarKind } from './vitalityStars';

export interface VitalityStarProps {
  kind: VitalityStarKind;
  /** Plays the animation once. */
  isPlaying: boolean;
}

/**
 * Its size is `--star`. The style sheet contains the pictures: a list has hundreds of stars, and `img` elements are
 * slower.
 */
export function VitalityStar({ kind, isPlaying }: VitalityStarProps) {
  return <span className={styles.star} data-kind={kind} data-playing={isPlaying} />;
}
