/*
 * Lets the user choose a difficulty by tapping one of five stars.
 */
import { Star } from 'lucide-react';
import styles from './adding.module.css';

interface DifficultyStarsProps {
  /** 1 to 5, or 0 for no rating. */
  value: number;
  /**
   * Gets the new rating. The component stores nothing, so the stars change only when the parent
   * passes the rating back as `value`.
   */
  onChange: (value: number) => void;
}

/** A tap on the last selected star removes it. */
export function DifficultyStars({ value, onChange }: DifficultyStarsProps) {
  // With a value of 3, a tap on star 3 gives 2 and one on star 5 gives 5. With a value of 1, a tap
  // on star 1 gives 0.
  return (
    <fieldset className={styles.stars} aria-label="路线难度">
      {[1, 2, 3, 4, 5].map((star) => (
        <button
          key={star}
          type="button"
          className={styles.star}
          aria-label={`${star}星`}
          aria-pressed={star <= value}
          onClick={() => onChange(star === value ? star - 1 : star)}
        >
          <Star size={16} aria-hidden />
        </button>
      ))}
    </fieldset>
  );
}
