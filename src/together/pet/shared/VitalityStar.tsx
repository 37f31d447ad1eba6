import styles from './petArt.module.css';
import type { VitalityStarKind } from './vitalityStars';

export interface VitalityStarProps {
  kind: VitalityStarKind;
  /** Plays once, when it appears. */
  isPlaying: boolean;
}

/** As wide and high as `--star` says. Styles hold the pictures: a list has hundreds, and elements cost time. */
export function VitalityStar({ kind, isPlaying }: VitalityStarProps) {
  return <span className={styles.star} data-kind={kind} data-playing={isPlaying} />;
}
