/*
 * Puts a whole profile page together, for the own tab as well as for other people. One
 * `ProfileViewModel` per page loads the profile and both feeds, and the hooks at the top tell it
 * when to refresh. Until a profile is there, the page shows the skeleton or an error. After that,
 * bar, gallery and sections all read from the same response, and `isOwn` decides which sections
 * appear. The gallery is keyed by the first photo's address, so a new first photo starts it from
 * the beginning.
 */
import { OperationalBanners } from '#/feed/shared/OperationalBanners';
import { useRefreshOnReturn } from '#/navigation/pageHooks';
import { useCampaignChanges } from '#/post/shared/CampaignListViewModel';
import { type UserBaseProfile, UserStatus, UserType } from '#/proto/gen/peltra/person_pb';
import { Page } from '#/widgets/controls/Page';
import { PageAppBar } from '#/widgets/controls/PageAppBar';
import { RefreshableListView } from '#/widgets/list/RefreshableListView';
import { useIsScrolledPast } from '#/widgets/list/useIsScrolledPast';
import { EmptyStateView } from '#/widgets/stateViews/EmptyStateView';
import { ErrorStateView } from '#/widgets/stateViews/ErrorStateView';
import { useRetryOnline } from '#/widgets/stateViews/useRetryOnline';
import { usePageViewModel, useRefreshAfterChange } from '#/widgets/viewModel/hooks';
import { Entrances } from './Entrances';
import { FoundClubBanner } from './FoundClubBanner';
import { ProfileBar } from './ProfileBar';
import { ProfileClubCard } from './ProfileClubCard';
import { ProfileFeeds } from './ProfileFeeds';
import { ProfileGallery } from './ProfileGallery';
import { ProfileSkeleton } from './ProfileSkeleton';
import { ProfileViewModel } from './ProfileViewModel';
import { ProfileWords } from './ProfileWords';
import styles from './profile.module.css';

interface ProfileViewProps {
  /**
   * The tab passes an empty text when there is no current user.
   */
  userId: string;
  /**
   * Used only by the skeleton. Once the profile has loaded, its own data replaces it.
   */
  preview: UserBaseProfile | undefined;
  /** Set on the main page, which has no back button. */
  isTab?: boolean;
}

/** The profile of a person. */
export function ProfileView({ userId, preview, isTab = false }: ProfileViewProps) {
  // All hooks have to stay above the early return for a missing profile, since React needs them in
  // the same order on each render.
  const model = usePageViewModel(() => new ProfileViewModel(userId));
  const { viewState, isOwn, isOutdated, feeds, shownFeed, refreshAll, refreshHead } = model;
  const { data: profile } = viewState;
  // `gallery` is attached to the box around the photos, and `isCollapsed` turns the bar into a
  // normal one once that box is scrolled past.
  const [gallery, isCollapsed] = useIsScrolledPast();
  // The own profile stays open as long as the app, so it must be refreshed. Other profiles are loaded each time.
  useRefreshOnReturn(() => isOwn && refreshHead());
  // Only an outdated profile has something to retry, so otherwise no callback is passed.
  useRetryOnline(isOutdated ? refreshHead : undefined);
  // Changes to the person or the merchant account refresh the model. Changes to workouts and
  // campaigns go to their own feed, together with whether that feed is on screen.
  useRefreshAfterChange('person', model.refresh);
  useRefreshAfterChange('merchant', model.refresh);
  useRefreshAfterChange('workout', feeds.workouts.refresh, shownFeed === 'workouts');
  useCampaignChanges(feeds.campaigns, shownFeed === 'campaigns');

  // The profile is checked before the state, so the full-page error appears only when there is
  // nothing to show. A failure with a profile at hand leaves the page in place.
  if (!profile?.base) {
    return viewState.state === 'failed' ? (
      <Page bar={<PageAppBar hasBackButton={!isTab} />}>
        <ErrorStateView failure={viewState} onRetry={() => model.reloadViewState()} />
      </Page>
    ) : (
      <Page bar={null}>
        <ProfileSkeleton preview={preview} isTab={isTab} />
      </Page>
    );
  }

  // For a deactivated account the bar and gallery stay, but a farewell message replaces the words,
  // club and feeds. The banner for founding a club needs the own profile and exactly the type
  // `NORMAL`.
  const { base } = profile;
  return (
    <Page bar={null}>
      <RefreshableListView onRefresh={refreshAll}>
        <ProfileBar profile={profile} isOwn={isOwn} isTab={isTab} isCollapsed={isCollapsed} />
        <div ref={gallery} className={styles.head}>
          <ProfileGallery key={profile.imgList[0]?.url} profile={profile} isOwn={isOwn} />
        </div>
        <div className={styles.body}>
          {base.status === UserStatus.DEACTIVATED ? (
            <section className={styles.departed}>
              <EmptyStateView title={base.nickname} message="TA已经离开了Peltra" />
            </section>
          ) : (
            <>
              <ProfileWords profile={profile} isOwn={isOwn} onEditTags={model.editTags} />
              {isOwn && <Entrances userId={base.id} />}
              {isOwn && base.userType === UserType.NORMAL && <FoundClubBanner />}
              {isOwn && <OperationalBanners className={styles.banners} />}
              <ProfileClubCard user={base} isOwn={isOwn} isMerchant={profile.isMerchant} />
              <ProfileFeeds model={model} />
            </>
          )}
        </div>
      </RefreshableListView>
    </Page>
  );
}
