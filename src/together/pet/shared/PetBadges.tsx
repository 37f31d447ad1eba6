import { useId } from 'react';
import styles from './petArt.module.css';

const rarityNames = ['普通', '稀有', '非凡'];

/** Limits the rarity to the known ranks, 1 to 3. */
const findRank = (rarity: number) => Math.min(Math.max(rarity, 1), rarityNames.length);

export const nameRarity = (rarity: number): string => rarityNames[findRank(rarity) - 1] ?? '';

/** The paths of the gems: as many are drawn as the rank says. */
const gems = ['M0 29l4 4-4 4-4-4z', 'M11 29l4 4-4 4-4-4z', 'M22 29l4 4-4 4-4-4z'];

/** 64 × 40 pixels, unless `className` sets another size. */
export function RarityLabel({ rarity, className = '' }: { rarity: number; className?: string }) {
  const rank = findRank(rarity);
  const name = nameRarity(rarity);
  // An id per label: a gradient of a covered page isn't drawn.
  const gradientId = useId();
  return (
    <svg
      className={`${styles.rarity} ${className}`}
      viewBox="0 0 64 40"
      data-rank={rank}
      role="img"
      aria-label={name}
    >
      <linearGradient id={gradientId} x2="0" y2="1">
        <stop className={styles.upper} />
        <stop className={styles.lower} offset="1" />
      </linearGradient>
      <g fill={`url(#${gradientId})`}>
        <text x="32" y="22" textAnchor="middle">
          {name}
        </text>
        <path d={gems.slice(0, rank).join('')} transform={`translate(${37.5 - rank * 5.5} 0)`} />
      </g>
    </svg>
  );
}

export function NewPetBadge() {
  return (
    <span className={styles.badge} data-look="new">
      NEW
    </span>
  );
}

/** `isAnimated` plays a flash of light once. */
export function EquippedPetBadge({ isAnimated = false }: { isAnimated?: boolean }) {
  return (
    <span className={styles.badge} data-animated={isAnimated}>
      携带中
    </span>
  );
}
