/*
 * Draws placeholders in the order of the real page: cover, title, refund line, two facts,
 * participants and three lines of text. It takes no props and holds no state, so the page can swap
 * it for the body as soon as there is data.
 */
import { AppImage } from '#/widgets/image/AppImage';
import { Skeleton, SkeletonText } from '#/widgets/stateViews/Skeleton';
import { GroupParticipantsSkeleton } from './participants/GroupParticipants';
import styles from './postDetail.module.css';

/** Shown when the page was opened without a `preview`. */
export function PostDetailSkeleton() {
  // The classes come from the stylesheet that `SectionCard` uses as well, so changes to it can
  // move these placeholders.
  return (
    <Skeleton className={styles.body}>
      <div>
        <AppImage className={styles.coverSkeleton} src={undefined} />
        <div className={styles.head}>
          <div className={styles.title}>
            <SkeletonText width="80%" />
          </div>
          <div className={styles.refund}>
            <SkeletonText width={72} />
          </div>
          <div className={styles.fact}>
            <div>
              <SkeletonText width={240} />
            </div>
          </div>
          <div className={styles.fact}>
            <div>
              <SkeletonText width={200} />
            </div>
          </div>
        </div>
      </div>
      <GroupParticipantsSkeleton />
      <div className={styles.textSkeleton}>
        <SkeletonText width="95%" />
        <SkeletonText width="90%" />
        <SkeletonText width="60%" />
      </div>
    </Skeleton>
  );
}
