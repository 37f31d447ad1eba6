/*
 * Stands in for a profile while it loads, filled with whatever the preview offers. It borrows the
 * styles of the gallery, the words and the records, so the placeholders take the places of the
 * real parts. A known avatar is shown as the photo and a known nickname as the title; grey shapes
 * fill the rest. Nothing here loads data or keeps state.
 */
import { PageTitle } from '#/navigation/PageTitle';
import type { UserBaseProfile } from '#/proto/gen/peltra/person_pb';
import { CoverAppBar } from '#/widgets/controls/CoverAppBar';
import { AppImage } from '#/widgets/image/AppImage';
import { Skeleton, SkeletonText } from '#/widgets/stateViews/Skeleton';
import { Entrances } from './Entrances';
import styles from './profile.module.css';
import galleryStyles from './profileGallery.module.css';
import wordsStyles from './profileWords.module.css';
import { RecordsSkeleton } from './recordRows';
import recordsStyles from './records.module.css';

interface ProfileSkeletonProps {
  /** Name and avatar from the list that has opened the page. */
  preview: UserBaseProfile | undefined;
  /**
   * Removes the back button and, if there is a preview, shows the entrances in place of the record
   * placeholders.
   */
  isTab: boolean;
}

/**
 * The entrances are the real ones and work at once, but they need the user's id, hence the check
 * for a preview. Other pages show the tabs and records skeleton there.
 */
export function ProfileSkeleton({ preview, isTab }: ProfileSkeletonProps) {
  // Without an avatar the bar starts collapsed, as there is no photo for it to lie over. An empty
  // nickname is treated like a missing one and shows the grey text.
  const { avatarUrl, nickname } = preview ?? {};
  return (
    <>
      <CoverAppBar title="" isCollapsed={!avatarUrl} hasBackButton={!isTab} />
      <div className={styles.head}>
        <div className={avatarUrl ? galleryStyles.gallery : styles.photoSkeleton}>
          <AppImage className={galleryStyles.photo} src={avatarUrl} />
        </div>
      </div>
      <div className={styles.body}>
        <div className={wordsStyles.words}>
          <div className={wordsStyles.name}>
            <PageTitle>{nickname || <SkeletonText width={120} />}</PageTitle>
          </div>
          <Skeleton>
            <div className={wordsStyles.counts}>
              <span className={wordsStyles.countsSkeleton}>
                <SkeletonText width={200} />
              </span>
            </div>
            <div className={wordsStyles.praise}>
              <SkeletonText width={160} />
            </div>
            <SkeletonText width="80%" />
            <div className={wordsStyles.tags}>
              <span className={wordsStyles.tag}>&emsp;&emsp;</span>
            </div>
          </Skeleton>
        </div>
        {isTab && preview ? (
          <Entrances userId={preview.id} />
        ) : (
          <div className={recordsStyles.feeds}>
            <div className={recordsStyles.tabs} />
            <RecordsSkeleton />
          </div>
        )}
      </div>
    </>
  );
}
