/*
 * Lays out the ordinary club page: cover, heading, staff, income, upgrade offer and campaigns. The
 * club and its outdated mark come from the ClubInfoModel of the parent page, while the other
 * sections come from a ClubViewModel created here. Most refreshes must therefore reach both
 * models, either by calling both or because the parent listens to the same event.
 */
import { type CSSProperties, useEffect } from 'react';
import { useRefreshOnReturn } from '#/navigation/pageHooks';
import type { GetClubInfoResponse } from '#/proto/gen/peltra/club_pb';
import { Page } from '#/widgets/controls/Page';
import { AppImage } from '#/widgets/image/AppImage';
import { RefreshableListView } from '#/widgets/list/RefreshableListView';
import { useIsScrolledPast } from '#/widgets/list/useIsScrolledPast';
import { useAnswerOf } from '#/widgets/viewModel/AnswerCache';
import { usePageViewModel, useRefreshAfterChange } from '#/widgets/viewModel/hooks';
import { UpgradeBanner } from '../shared/UpgradeBanner';
import coverUrl from './assets/cover.svg';
import { ClubCampaignTabs } from './ClubCampaignTabs';
import { ClubHeading } from './ClubHeading';
import { ClubHomeBar } from './ClubHomeBar';
import { type ClubInfoModel, isOwnClub } from './ClubInfoModel';
import { ClubStaffStrip, StaffSkeleton } from './ClubStaffStrip';
import { ClubViewModel } from './ClubViewModel';
import styles from './clubView.module.css';
import { coverColors } from './colors';
import { IncomeCard } from './IncomeCard';
import incomeStyles from './incomeCard.module.css';
import { OutdatedNotice } from './OutdatedNotice';
import { showSceneDialog } from './sceneDialogs';

interface ClubViewProps {
  club: GetClubInfoResponse;
  info: ClubInfoModel;
  scene: string;
  postId: string | undefined;
}

/** The cover is 230 high. The bar collapses after 100 of them. */
const coverRest = 130;

export function ClubView({ club, info, scene, postId }: ClubViewProps) {
  const isOwn = isOwnClub(club);
  // Ownership is handed over when the model is created and decides there whether income and the
  // upgrade offer are loaded.
  const model = usePageViewModel(() => new ClubViewModel(club.clubId, isOwn));
  const [cover, isCollapsed] = useIsScrolledPast(coverRest);
  // The query is cut off, so cover.png?w=200 and cover.png?w=400 share one answer for the colour.
  const color = useAnswerOf(coverColors, club.background.split('?')[0] ?? '');
  // Undefined until the first load of the sections has finished. Sections that failed are left out
  // of the parts and don't make them undefined.
  const { data: parts } = model.viewState;
  // Covers the club, its sections and the campaigns of the shown tab. The hidden tab is refreshed
  // when it is selected.
  const refreshAll = () => Promise.all([info.refresh(), model.refreshAll()]);
  // Joining or managing affects counts and staff, so the campaign lists are left alone.
  const refreshPeople = () => Promise.all([info.refresh(), model.refresh()]);
  // Refreshes just the sections, because ClubHomePage refreshes the club itself on the same event.
  // The same split applies to the quiet refresh on return.
  useRefreshAfterChange('club', model.refresh);
  useRefreshAfterChange('merchant', model.refresh);
  useRefreshOnReturn(model.refreshQuietly);
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs once per page
  useEffect(() => {
    // Uses the scene from the first render. Running it again on later renders would reopen a
    // dialog that the user has closed.
    void showSceneDialog(scene, postId);
  }, []);

  // For the owner the campaigns wait for the parts, because the income card and the upgrade banner
  // would otherwise push them down on arrival. A visitor gets neither of these, so the tabs can
  // appear at once below the staff skeleton. The tip on the manage button is held back when a
  // scene is given, so it doesn't compete with the scene's dialog.
  return (
    <Page
      bar={null}
      className={styles.page}
      footer={info.isOutdated && <OutdatedNotice onRetry={refreshAll} />}
    >
      <RefreshableListView onRefresh={refreshAll}>
        <ClubHomeBar club={club} isCollapsed={isCollapsed} />
        <div className={styles.head} style={{ '--cover-color': color } as CSSProperties}>
          <div ref={cover} className={styles.cover}>
            <AppImage className={styles.coverImage} src={club.background || coverUrl} />
          </div>
          <ClubHeading club={club} hasManageTip={!scene} onChange={refreshPeople} />
          {parts ? <ClubStaffStrip staff={parts.staff} /> : <StaffSkeleton />}
          {parts?.income && (
            <IncomeCard
              clubId={club.clubId}
              income={parts.income}
              participantCount={club.participantsCount}
            />
          )}
          {parts?.isUpgradeOffered && (
            <UpgradeBanner className={incomeStyles.upgrade} clubId={club.clubId} />
          )}
        </div>
        {(parts || !isOwn) && <ClubCampaignTabs model={model} isOwn={isOwn} onRetry={refreshAll} />}
      </RefreshableListView>
    </Page>
  );
}
