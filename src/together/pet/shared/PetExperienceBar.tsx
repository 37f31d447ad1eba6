/*
 * Shows the experience of a pet as a bar with figures, which also form the label for screen
 * readers.
 */
import styles from './petStats.module.css';

interface PetExperienceBarProps {
  experience: number;
  /** 0 when it isn't known: the bar stays empty. */
  experienceToNextLevel: number;
  look?: 'petProfile' | 'myPetList';
  className?: string;
}

/** The page's styles set the size. */
export function PetExperienceBar({
  experience,
  experienceToNextLevel,
  look = 'petProfile',
  className = '',
}: PetExperienceBarProps) {
  const isKnown = experienceToNextLevel > 0;
  // The share stops at 1, so 120 of 80 fills the bar without running over. The figures aren't
  // limited and still say 120/80.
  const share = isKnown ? Math.min(1, experience / experienceToNextLevel) : 0;
  const figures = isKnown ? `${experience}/${experienceToNextLevel}` : experience;
  return (
    <span
      className={`${styles.experience} ${className}`}
      data-look={look}
      role="img"
      aria-label={`经验 ${figures}`}
    >
      {share > 0 && <span className={styles.gained} style={{ width: `${share * 100}%` }} />}
      <span className={styles.figures}>{figures}</span>
    </span>
  );
}
