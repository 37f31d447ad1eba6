import starDefault from './assets/star_default.svg';
import starHappy from './assets/star_happy.svg';
import starNormal from './assets/star_normal.svg';
import starSad from './assets/star_sad.svg';
import styles from './petArt.module.css';
import type { VitalityStarKind } from './vitalityStars';

export interface VitalityStarProps {
  kind: VitalityStarKind;
  /** Plays once, when it appears. */
  isPlaying: boolean;
}

const pictures: Record<VitalityStarKind, string> = {
  default: starDefault,
  sad: starSad,
  normal: starNormal,
  happy: starHappy,
};

/** As wide and high as `--star` says. */
export function VitalityStar({ kind, isPlaying }: VitalityStarProps) {
  return (
    <img
      className={styles.star}
      src={pictures[kind]}
      alt=""
      data-kind={kind}
      data-playing={isPlaying}
    />
  );
}
