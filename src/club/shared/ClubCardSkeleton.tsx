/*
 * Takes the place of a ClubCard while its list loads, using the same style module with an empty
 * image and two text bars.
 */
import { AppImage } from '#/widgets/image/AppImage';
import { SkeletonText } from '#/widgets/stateViews/Skeleton';
import styles from './clubCard.module.css';

/** The content of the `Skeleton` of a list of clubs. */
export function ClubCardSkeleton() {
  // The circle of 48 matches the avatar in ClubCard; keep them equal, or the rows shift when the
  // data arrives.
  return (
    <div className={styles.card}>
      <div className={styles.content}>
        <div className={styles.club}>
          <AppImage src={undefined} width={48} height={48} radius="circle" />
          <div className={styles.texts}>
            <div className={styles.heading}>
              <SkeletonText width={140} />
            </div>
            <div className={styles.sign}>
              <SkeletonText width={200} />
            </div>
          </div>
        </div>
      </div>
    </div>
  );
}
