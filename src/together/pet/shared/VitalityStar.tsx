import styles from './petStats.module.css';
import type { VitalityStarKind } from './vitalityStars';

export interface VitalityStarProps {
  kind: VitalityStarKind;
  /** Plays once, when it appears. */
  isPlaying: boolean;
}

const star = 'M12 2.2l2.9 6 6.6.9-4.8 4.6 1.2 6.6L12 17.1l-5.9 3.2 1.2-6.6L2.5 9.1l6.6-.9z';

export function VitalityStar({ kind, isPlaying }: VitalityStarProps) {
  return (
    <svg
      className={styles.star}
      viewBox="0 0 24 24"
      data-kind={kind}
      data-playing={isPlaying}
      aria-hidden="true"
    >
      <path d={star} />
    </svg>
  );
}
