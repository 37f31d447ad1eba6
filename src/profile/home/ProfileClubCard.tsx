/*
 * Shows a club's name, picture and activity, with one extra row that depends on the viewer. On the
 * own profile the club comes from `UserStateService`, and its boss sees the merchant status. On
 * another profile the club comes from the person's data, and the next campaign is shown instead.
 * Details arrive through shared answer caches, and until then the card uses the little that is
 * already known. The merchant row is keyed by club id, so switching clubs starts it afresh.
 */
import { ChevronRight } from 'lucide-react';
import { openClubHomePage, openSwitchManagedClub } from '#/club/routes';
import { openPostDetail } from '#/post/routes';
import { clubLatestCampaigns } from '#/post/shared/campaignFacts';
import { ClubStuffRole } from '#/proto/gen/club_stuff_role_pb';
import { type UserBaseProfile, UserType } from '#/proto/gen/peltra/person_pb';
import { getService } from '#/services/locator';
import { UserStateService } from '#/services/userState';
import { Avatar } from '#/widgets/people/Avatar';
import { useAnswerOf } from '#/widgets/viewModel/AnswerCache';
import { useValue } from '#/widgets/viewModel/hooks';
import { MerchantStatusRow } from './MerchantStatusRow';
import { describeClubActivity, findClubId } from './profileClub';
import styles from './profileClubCard.module.css';
import { clubInfos } from './profileFacts';

interface ProfileClubCardProps {
  user: UserBaseProfile;
  isOwn: boolean;
  /** Whether the merchant account of the club is open. */
  isMerchant: boolean;
}

/**
 * The club that a person runs. On the own profile, the one that the user acts for. Reserves its height until it is
 * loaded, so that the content below doesn't move.
 */
export function ProfileClubCard({ user, isOwn, isMerchant }: ProfileClubCardProps) {
  const { currentClub, currentClubId, managedClubs } = getService(UserStateService);
  const current = useValue(currentClub);
  // With a single managed club there is nothing to switch to, so the button is left out.
  const hasChoice = useValue(managedClubs).length > 1;
  // `currentClubId` stands in while the current club itself isn't there. Another person's profile
  // never falls back to the viewer's club.
  const clubId = isOwn ? (current?.clubId ?? currentClubId) : findClubId(user);
  // Called even without an id, because hooks must run in the same order on each render. The early
  // return has to stay below it.
  const club = useAnswerOf(clubInfos, clubId);
  if (!clubId) return null;

  // Name and picture to show until `clubInfos` has answered, or where its answer lacks them.
  const known = isOwn ? current : user.clubInfo;
  const title = `${isOwn ? '我' : 'TA'}的俱乐部`;
  const open = () => openClubHomePage(clubId);
  return (
    <section className={styles.card} aria-label={title}>
      <header className={styles.header}>
        <h2>{title}</h2>
        {isOwn && hasChoice && (
          <button type="button" onClick={openSwitchManagedClub}>
            切换俱乐部
          </button>
        )}
        <button type="button" onClick={open}>
          俱乐部主页
          <ChevronRight size={16} aria-hidden />
        </button>
      </header>
      <button type="button" className={styles.club} onClick={open}>
        <Avatar url={club?.profile?.avatarUrl ?? known?.avatarUrl} size={48} />
        <span className={styles.texts}>
          <strong>{club?.profile?.nickname ?? known?.name}</strong>
          <small>{club && describeClubActivity(club, isOwn)}</small>
        </span>
      </button>
      {isOwn && current?.role === ClubStuffRole.BOSS && (
        <MerchantStatusRow
          key={clubId}
          clubId={clubId}
          isMerchant={isMerchant && user.userType >= UserType.MERCHANT}
          participantsCount={club?.participantsCount ?? 0}
        />
      )}
      {!isOwn && <LatestCampaignRow clubId={clubId} />}
    </section>
  );
}

/** The next campaign of the club. */
function LatestCampaignRow({ clubId }: { clubId: string }) {
  // No answer yet and no campaign are different cases. The first keeps a placeholder row; the
  // second, an answer without a post id or a campaign title, removes the row.
  const latest = useAnswerOf(clubLatestCampaigns, clubId);
  if (!latest) return <div className={styles.rowSkeleton} />;
  const { post, campaign } = latest;
  if (!post?.id || !campaign?.title) return null;
  return (
    <button
      type="button"
      className={styles.row}
      onClick={() => openPostDetail({ postId: post.id, preview: { post, campaign } })}
    >
      <span>{campaign.title}</span>
      <strong>去上车</strong>
    </button>
  );
}
