import { AppImage } from '#/widgets/image/AppImage';
import feedStar from './assets/feed_star.svg';
import styles from './eatingAnimation.module.css';

interface EatingAnimationProps {
  foodUrl: string | undefined;
  /** Called when the star has disappeared. */
  onEnd(): void;
}

const crumbs = Array.from({ length: 7 }, (_, index) => index);

/** The food disappears, crumbs fly, and a star rises. The box is 96 × 96 pixels, with the pet's mouth at its centre. */
export function EatingAnimation({ foodUrl, onEnd }: EatingAnimationProps) {
  return (
    <span className={styles.meal} aria-hidden="true">
      <span className={styles.food}>
        <AppImage src={foodUrl} width={64} height={64} fit="contain" />
      </span>
      {crumbs.map((crumb) => (
        <span key={crumb} className={styles.crumb} style={{ '--turn': `${crumb * 52}deg` }}>
          <i />
        </span>
      ))}
      <img className={styles.risingStar} src={feedStar} alt="" onAnimationEnd={onEnd} />
    </span>
  );
}
