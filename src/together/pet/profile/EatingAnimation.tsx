import { AppImage } from '#/widgets/image/AppImage';
import feedStar from './assets/feed_star.svg';
import styles from './eatingAnimation.module.css';

interface EatingAnimationProps {
  foodUrl: string | undefined;
  /** Once the star has gone. */
  onEnd(): void;
}

const crumbs = Array.from({ length: 7 }, (_, index) => index);

/** A meal: the food is eaten up, crumbs fly, a star rises. It is 96 wide and high, the mouth in its middle. */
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
