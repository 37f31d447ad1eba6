/*
 * Draws four placeholder cards while routes load. They share the style classes and the cover size
 * of `RouteCard`, so the layout hardly shifts when the real cards replace them.
 */
import { AppImage } from '#/widgets/image/AppImage';
import { Skeleton, SkeletonText } from '#/widgets/stateViews/Skeleton';
import cardStyles from './routeCard.module.css';
import styles from './routeFinder.module.css';

export function RouteCardsSkeleton() {
  return (
    <Skeleton className={styles.cards} count={4} gap={12}>
      <div className={cardStyles.card}>
        <AppImage className={cardStyles.cover} src={undefined} width={112} height={112} />
        <div className={cardStyles.words}>
          <div className={cardStyles.title}>
            <SkeletonText width="70%" />
          </div>
          <div className={cardStyles.labels}>
            <SkeletonText width="100%" />
          </div>
        </div>
        <div className={cardStyles.foot}>
          <SkeletonText width="60%" />
        </div>
      </div>
    </Skeleton>
  );
}
