/*
 * Renders the top of a club's page: avatar, name, badges, counts, the manage or join button and
 * the club's own text. All values come from the loaded club response, and a change made through
 * the button is reported to the parent, which reloads. ClubBadges decides for each indicator
 * whether it is a plain image or a way to the paywall.
 */
import { PageTitle } from '#/navigation/PageTitle';
import { type GetClubInfoResponse, Indicator_Type } from '#/proto/gen/peltra/club_pb';
import { AppShellService } from '#/services/appShell';
import { getService } from '#/services/locator';
import { UserProfileStore } from '#/services/userProfileStore';
import { AppImage } from '#/widgets/image/AppImage';
import { CopyOnMultiTap } from '#/widgets/media/CopyOnMultiTap';
import { Avatar } from '#/widgets/people/Avatar';
import { openCreatePostPaywall } from '../routes';
import { isOwnClub } from './ClubInfoModel';
import styles from './clubView.module.css';
import { ManageOrJoinButton } from './ManageOrJoinButton';

interface ClubHeadingProps {
  club: GetClubInfoResponse;
  /**
   * ClubView sets this when the page was opened without a scene.
   */
  hasManageTip: boolean;
  /**
   * Called so that the parent can reload. The counts shown here come from the response and aren't
   * adjusted locally.
   */
  onChange: () => unknown;
}

export function ClubHeading({ club, hasManageTip, onChange }: ClubHeadingProps) {
  const { profile, memberCount, participantsCount } = club;
  // CopyOnMultiTap around the name carries the club's id, not the name. The text below the heading
  // is left out when it is empty, so no blank paragraph takes up space.
  return (
    <>
      <div className={styles.heading}>
        <Avatar url={profile?.avatarUrl} size={72} />
        <div className={styles.titles}>
          <div className={styles.nameLine}>
            <CopyOnMultiTap text={club.clubId}>
              <PageTitle>{profile?.nickname}</PageTitle>
            </CopyOnMultiTap>
            <ClubBadges club={club} />
          </div>
          <p>
            <span>{memberCount}人加入</span>
            <span>{participantsCount}人参加活动</span>
          </p>
        </div>
        <ManageOrJoinButton club={club} hasTip={hasManageTip} onChange={onChange} />
      </div>
      {profile?.sign && <p className={styles.sign}>{profile.sign}</p>}
    </>
  );
}

/** For the owner, the badge of the professional edition opens its plans. */
export function ClubBadges({ club }: { club: GetClubInfoResponse }) {
  const ownId = getService(UserProfileStore).getCurrentUserProfile()?.id;
  // Two conditions must hold: the viewer owns the club, and the viewer isn't the account that the
  // app shell names as saleFreeUserId. For that account the badge stays a plain image even on its
  // own club.
  const canBuy = isOwnClub(club) && ownId !== getService(AppShellService).saleFreeUserId;
  return club.indicators.map(({ type, url }) => {
    const badge = (
      <AppImage key={url} className={styles.badge} src={url} height={16} fit="contain" />
    );
    // Badges of other types, and all badges for a viewer who can't buy, end here as images.
    if (type !== Indicator_Type.SUBSCRIPTION_CLUB_PRO || !canBuy) return badge;
    // The key is repeated on the button because React needs it on the outermost element of the
    // list item, which is now the button and no longer the image.
    return (
      <button
        key={url}
        type="button"
        className={styles.badgeButton}
        aria-label="专业版"
        onClick={() => openCreatePostPaywall({ fromClubPage: true, clubID: club.clubId })}
      >
        {badge}
      </button>
    );
  });
}
