/*
 * Draws the placeholder of a campaign card while a list loads. It shares the stylesheet of
 * `FeedItemCard`, so changed styles reach both, but a section added to the card must be added here
 * too.
 */
import { AppImage } from '#/widgets/image/AppImage';
import { SkeletonText } from '#/widgets/stateViews/Skeleton';
import styles from './feedItemCard.module.css';

/** Use it in the `Skeleton` of a list of campaigns. */
export function FeedItemCardSkeleton() {
  // Three picture boxes stand for the most that a card shows.
  return (
    <div className={styles.card}>
      <div className={styles.author}>
        <AppImage src={undefined} width={20} height={20} radius="circle" />
        <SkeletonText width={120} />
      </div>
      <div className={styles.title}>
        <SkeletonText width="70%" />
      </div>
      <div className={styles.when}>
        <SkeletonText width="85%" />
      </div>
      <div className={styles.pictures}>
        <AppImage className={styles.picture} src={undefined} />
        <AppImage className={styles.picture} src={undefined} />
        <AppImage className={styles.picture} src={undefined} />
      </div>
      <div className={styles.bottom}>
        <SkeletonText width={160} />
      </div>
    </div>
  );
}
