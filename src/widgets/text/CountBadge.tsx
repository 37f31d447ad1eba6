import styles from './text.module.css';

interface CountBadgeProps {
  count: number;
  /** Shown for a count above `max`: three dots or "99+". */
  overflow: 'dots' | 'numberPlus';
  max?: number;
  /** Shown instead of the count. */
  text?: string;
}

/** A red badge with a count. Renders nothing for 0. */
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
