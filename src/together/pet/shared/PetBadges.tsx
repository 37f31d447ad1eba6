import styles from './petStats.module.css';

export function RarityLabel({ rarity, className = '' }: { rarity: number; className?: string }) {
  const name = ['N', 'R', 'SR', 'SSR'][rarity];
  return name && <span className={`${styles.rarity} ${className}`}>{name}</span>;
}

export function NewPetBadge() {
  return <span className={styles.badge}>NEW</span>;
}

export function EquippedPetBadge() {
  return <span className={styles.badge}>携带中</span>;
}
