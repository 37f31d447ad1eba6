import { AppImage } from '#/widgets/image/AppImage';
import { Skeleton, SkeletonText } from '#/widgets/stateViews/Skeleton';
import styles from './profile.module.css';
import wordsStyles from './profileWords.module.css';

export function ProfileSkeleton() {
  return (
    <Skeleton>
      <AppImage src={undefined} className={styles.headToCome} />
      <div className={styles.body}>
        <div className={wordsStyles.words}>
          <div className={wordsStyles.name}>
            <h1>
              <SkeletonText width={120} />
            </h1>
          </div>
          <div className={wordsStyles.counts}>
            <SkeletonText width={200} />
          </div>
          <div className={wordsStyles.about}>
            <SkeletonText width="80%" />
          </div>
        </div>
      </div>
    </Skeleton>
  );
}
