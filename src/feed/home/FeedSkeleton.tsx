/*
 * Placeholders for content that is still loading: `FeedSkeleton` stands for the cards of one list,
 * and `CityFeedsSkeleton` puts a placeholder for the tabs above the same cards.
 */
import { FeedItemCardSkeleton } from '#/post/shared/FeedItemCardSkeleton';
import { Skeleton, SkeletonText } from '#/widgets/stateViews/Skeleton';
import styles from './discover.module.css';
import feedStyles from './feeds.module.css';

export function FeedSkeleton({ className }: { className?: string | undefined }) {
  return (
    <Skeleton className={className} count={3}>
      <div className={feedStyles.card}>
        <FeedItemCardSkeleton />
      </div>
    </Skeleton>
  );
}

/** Shown until the city and its tabs are known. */
export function CityFeedsSkeleton() {
  // Uses the `filterBar` class of the real bar, so a change to that style also moves this
  // placeholder.
  return (
    <>
      <div className={styles.filterBar}>
        <Skeleton className={styles.tagsSkeleton}>
          <SkeletonText width="80%" />
        </Skeleton>
      </div>
      <div className={feedStyles.feed}>
        <FeedSkeleton className={feedStyles.cards} />
      </div>
    </>
  );
}
