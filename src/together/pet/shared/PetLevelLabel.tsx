/*
 * Shows the level of a pet after "LV", in the caller's font size.
 */
import styles from './petStats.module.css';

export function PetLevelLabel({ level, size }: { level: number; size: number }) {
  return (
    <span className={styles.level} style={{ fontSize: size }}>
      LV{level}
    </span>
  );
}
