import styles from './clubBadge.module.css';

/** Marks the name of a club, to distinguish it from a person's. */
export const ClubBadge = () => <span className={styles.badge}>Club</span>;
