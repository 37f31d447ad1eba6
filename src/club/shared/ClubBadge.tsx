import styles from './clubBadge.module.css';

/** Tells a club's name from a person's. */
export const ClubBadge = () => <span className={styles.badge}>Club</span>;
