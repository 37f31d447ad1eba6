/*
 * Lays out a brand's page from two sources: the club, which `ClubInfoModel` refreshes, and a
 * `BrandViewModel` for photos, partners and campaigns. The heading shows at once from the club,
 * while a skeleton stands in for the parts until their first load ends. The campaign list waits
 * for the parts too, so it isn't pushed down when they arrive. Several refresh functions cover
 * different triggers, because not every event concerns all the data.
 */
import { ChevronRight } from 'lucide-react';
import type { CSSProperties } from 'react';
import { useRefreshOnReturn } from '#/navigation/pageHooks';
import { useCampaignChanges } from '#/post/shared/CampaignListViewModel';
import { ClubStuffRole } from '#/proto/gen/club_stuff_role_pb';
import type { GetClubInfoResponse } from '#/proto/gen/peltra/club_pb';
import { getService } from '#/services/locator';
import { UserStateService } from '#/services/userState';
import { Page } from '#/widgets/controls/Page';
import { AppImage } from '#/widgets/image/AppImage';
import { NoMoreBanner } from '#/widgets/list/NoMoreBanner';
import { PagedItemList } from '#/widgets/list/PagedItemList';
import { RefreshableListView } from '#/widgets/list/RefreshableListView';
import { useIsScrolledPast } from '#/widgets/list/useIsScrolledPast';
import { EmptyStateView } from '#/widgets/stateViews/EmptyStateView';
import { ErrorStateView } from '#/widgets/stateViews/ErrorStateView';
import { Skeleton, SkeletonText } from '#/widgets/stateViews/Skeleton';
import {
  usePageViewModel,
  useRefreshAfterChange,
  useValue,
  useViewModel,
} from '#/widgets/viewModel/hooks';
import { showClubPartnersSheet } from '../../partners/ClubPartnersList';
import { PartnerTile } from '../../partners/PartnerTile';
import { openClubMoments, openClubMomentsManage } from '../../routes';
import { CampaignRow, CampaignsSkeleton, getCampaignId } from '../ClubCampaignTabs';
import { ClubHomeBar } from '../ClubHomeBar';
import type { ClubInfoModel } from '../ClubInfoModel';
import { toCssColor } from '../colors';
import { OutdatedNotice } from '../OutdatedNotice';
import { BrandHeading } from './BrandHeading';
import { type BrandParts, BrandViewModel } from './BrandViewModel';
import styles from './brandView.module.css';
import { PhotoWall } from './PhotoWall';

interface BrandViewProps {
  club: GetClubInfoResponse;
  /**
   * Used here only to refresh the club and to learn whether the shown one is outdated.
   */
  info: ClubInfoModel;
}

/** The home page of a brand, in its own colours, with its address, photos and organisers. */
export function BrandView({ club, info }: BrandViewProps) {
  // Made with the club's id, which the model then keeps for all its requests.
  const model = usePageViewModel(() => new BrandViewModel(club.clubId));
  const campaigns = useViewModel(model.campaigns);
  const { managedClubs } = getService(UserStateService);
  // Observed, so the hint to staff in the empty campaign list follows a change of the user's role.
  const isManaging = useValue(managedClubs).some(({ clubId }) => clubId === club.clubId);
  // `carouselRest` is declared further down. That works because it is read when the component
  // renders, after the whole module has run.
  const [carousel, isCollapsed] = useIsScrolledPast(carouselRest);
  // Without a theme colour the custom property is undefined, and React leaves it out of the style.
  const { themeColor } = club.brandInfo ?? {};
  // Undefined until the first load ends. The model catches a failure of either request, so the
  // parts then arrive even if both fail, with empty lists.
  const { data: parts } = model.viewState;
  // Serves the pull to refresh, the retry in the notice and the retry in the campaign list, so
  // each of them reloads the club, the parts and the campaigns.
  const refreshAll = () => Promise.all([info.refresh(), model.refreshAll()]);
  // Runs after a change at the join button. It leaves out the campaigns, so their list keeps its
  // loaded pages.
  const refreshPeople = () => Promise.all([info.refresh(), model.refresh()]);
  // Reloads only the photos and partners; the club itself is not requested here.
  useRefreshAfterChange('club', model.refresh);
  useRefreshOnReturn(model.refreshQuietly);
  // Takes the list model rather than the page's model, since the campaigns are held there.
  useCampaignChanges(campaigns);

  // Both an unknown total and a total of 0 leave the heading without a number.
  const total = campaigns.viewState.data?.total;
  return (
    <Page
      bar={null}
      className={styles.page}
      style={{ '--brand-color': themeColor && toCssColor(themeColor) } as CSSProperties}
      footer={info.isOutdated && <OutdatedNotice onRetry={refreshAll} />}
    >
      <RefreshableListView onRefresh={refreshAll}>
        <ClubHomeBar club={club} isCollapsed={isCollapsed} fades />
        <div className={styles.head}>
          <BrandHeading ref={carousel} club={club} onChange={refreshPeople} />
          {parts ? <BrandPartsView club={club} parts={parts} /> : <BrandPartsSkeleton />}
        </div>
        {parts && (
          <section className={styles.campaigns}>
            <h2>品牌活动{total ? ` ${total}` : ''}</h2>
            <PagedItemList
              model={campaigns}
              row={CampaignRow}
              getKey={getCampaignId}
              loading={<CampaignsSkeleton />}
              empty={
                <EmptyStateView
                  title="还没有举办品牌活动"
                  message={isManaging ? '去合作更多主理人丰富品牌活动吧！' : undefined}
                />
              }
              error={<ErrorStateView failure={campaigns.viewState} onRetry={refreshAll} />}
              end={<NoMoreBanner />}
            />
          </section>
        )}
      </RefreshableListView>
    </Page>
  );
}

/** The pictures are 460 high. The bar is opaque after half the screen width of them. */
const carouselRest = 272;

/**
 * Leaves out a section whose list is empty, title included. The count beside the partners can be
 * higher than the number of tiles: with a total of 35 it reads 35 above the 20 that were loaded.
 */
function BrandPartsView({ club, parts }: { club: GetClubInfoResponse; parts: BrandParts }) {
  const { clubId, profile } = club;
  const { photos, partners, partnerCount } = parts;

  function openPhotos() {
    const { managedClubs } = getService(UserStateService);
    // Read at the click and not observed, because the role changes nothing in what is drawn.
    const role = managedClubs.getValue().find((one) => one.clubId === clubId)?.role;
    // Other staff and visitors get the plain page. A club that isn't in the list gives an
    // undefined role and ends up here as well.
    if (role !== ClubStuffRole.BOSS) return openClubMoments(clubId);
    return openClubMomentsManage({ clubID: clubId, clubName: profile?.nickname ?? '' });
  }

  return (
    <>
      {photos.length > 0 && (
        <section>
          <header className={styles.partTitle}>
            <h2>品牌瞬间</h2>
          </header>
          <PhotoWall photos={photos} onOpen={openPhotos} />
        </section>
      )}
      {partners.length > 0 && (
        <section>
          <header className={styles.partTitle}>
            <h2>品牌主理人</h2>
            <button type="button" onClick={() => showClubPartnersSheet(clubId)}>
              {partnerCount}人
              <ChevronRight size={12} aria-hidden />
            </button>
          </header>
          <div className={styles.partners}>
            {partners.map((partner) => (
              <PartnerTile key={partner.user?.id} partner={partner} />
            ))}
          </div>
        </section>
      )}
    </>
  );
}

/**
 * Repeats the order and the classes of `BrandPartsView`, a title and a wall, then a title and
 * tiles, so that the content moves little when it replaces them.
 */
function BrandPartsSkeleton() {
  return (
    <Skeleton>
      <div className={styles.partTitle}>
        <SkeletonText width={48} />
      </div>
      <AppImage src={undefined} className={styles.wallSkeleton} />
      <div className={styles.partTitle}>
        <SkeletonText width={60} />
      </div>
      <div className={styles.partners}>
        {[1, 2, 3, 4].map((place) => (
          <AppImage key={place} src={undefined} width={76} height={118} radius={8} />
        ))}
      </div>
    </Skeleton>
  );
}
