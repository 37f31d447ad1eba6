/*
 * Draws the outline of ClubView with placeholders: bar, heading, staff and campaigns. It borrows
 * the style classes of the real sections and their own skeletons, so a change to those layouts
 * carries over and the content moves little when it arrives. The 72 by 72 circle matches the
 * avatar size in ClubHeading.
 */
import { PageAppBar } from '#/widgets/controls/PageAppBar';
import { AppImage } from '#/widgets/image/AppImage';
import { Skeleton, SkeletonText } from '#/widgets/stateViews/Skeleton';
import { CampaignsSkeleton } from './ClubCampaignTabs';
import { StaffSkeleton } from './ClubStaffStrip';
import styles from './clubView.module.css';

/** Shown on the first visit, when nothing about the club is stored yet. */
export function ClubSkeleton() {
  return (
    <>
      <PageAppBar className={styles.barSkeleton} />
      <div className={styles.head}>
        <Skeleton>
          <div className={styles.heading}>
            <AppImage src={undefined} width={72} height={72} radius="circle" />
            <div className={styles.titles}>
              <SkeletonText width={120} />
              <SkeletonText width={160} />
            </div>
          </div>
          <div className={styles.sign}>
            <SkeletonText width="80%" />
          </div>
        </Skeleton>
        <StaffSkeleton />
      </div>
      <section className={styles.campaigns}>
        <div className={styles.tabBar} />
        <CampaignsSkeleton />
      </section>
    </>
  );
}
