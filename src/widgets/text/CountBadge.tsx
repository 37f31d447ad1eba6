import styles from './text.module.css';

interface CountBadgeProps {
  count: number;
  /** What stands for a count above the maximum: three dots, or "99+". */
  overflow: 'dots' | 'numberPlus';
  max?: number;
  /** Shown in place of the count, whatever it is. */
  text?: string;
}

/** A red pill with the number of things that wait; nothing when there are none. */
export function CountBadge({ count, overflow, max = 99, text }: CountBadgeProps) {
  if (text) return <span className={styles.badge}>{text}</span>;
  if (count < 1) return null;
  if (count <= max) return <span className={styles.badge}>{count}</span>;
  if (overflow === 'numberPlus') return <span className={styles.badge}>{max}+</span>;
  return (
    <span className={styles.badge} role="img" aria-label={`${max}+`}>
      <span className={styles.dots}>
        <i />
        <i />
        <i />
      </span>
    </span>
  );
}
