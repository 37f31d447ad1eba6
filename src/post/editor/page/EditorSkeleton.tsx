/*
 * Draws placeholders for the tabs, a picture, the title and two lines of text while the editor
 * loads, using the card styles of the real page so that the layout shifts little when the content
 * arrives.
 */
import { AppImage } from '#/widgets/image/AppImage';
import { Skeleton, SkeletonText } from '#/widgets/stateViews/Skeleton';
import styles from './editor.module.css';

export function EditorSkeleton() {
  return (
    <Skeleton className={styles.cards}>
      <div className={styles.tabs} />
      <div className={styles.basics}>
        <AppImage src={undefined} width={96} height={96} radius={8} />
        <p className={styles.skeleton}>
          <SkeletonText width="60%" />
        </p>
        <p className={styles.skeleton}>
          <SkeletonText width="90%" />
          <SkeletonText width="75%" />
        </p>
      </div>
    </Skeleton>
  );
}
