/*
 * Draws a club as a card in a list, decorated by the skin of its brand and followed by a campaign
 * strip if a campaign is ongoing. ClubCard looks up the skin images and ClubRow draws the club
 * itself, where the name is a button that opens the club's home page.
 */
import { useBrandSkinImage } from '#/post/shared/brandSkins';
import { SkinPosition } from '#/proto/gen/brand_pb';
import { ClubType, type SearchClubResponse_Item } from '#/proto/gen/peltra/club_pb';
import { AppImage } from '#/widgets/image/AppImage';
import { Avatar } from '#/widgets/people/Avatar';
import { openClubHomePage } from '../routes';
import { ClubLatestCampaignStrip } from './ClubLatestCampaignStrip';
import styles from './clubCard.module.css';

/** A club in a list, with its next campaign and the skin of its brand. */
export function ClubCard({ item }: { item: SearchClubResponse_Item }) {
  const { club, hasOngoingCampaign, skinId } = item;
  // Background and banner are two images of the same skin, chosen by position; each is drawn only
  // if the hook gives one.
  const background = useBrandSkinImage(skinId, SkinPosition.SEARCH_BACKGROUND);
  const banner = useBrandSkinImage(skinId, SkinPosition.SEARCH_PROMOTION);
  // Stands after the hooks because React needs the same hooks in the same order on each render,
  // whether or not there is a club.
  if (!club) return null;
  return (
    <article className={styles.card}>
      {banner && <AppImage className={styles.banner} src={banner} />}
      <div className={styles.content}>
        {background && <AppImage className={styles.background} src={background} />}
        <ClubRow item={item} />
        {hasOngoingCampaign && <ClubLatestCampaignStrip clubId={club.id} />}
      </div>
    </article>
  );
}

function ClubRow({
  item: { club, clubType, indicators, memberCount },
}: {
  item: SearchClubResponse_Item;
}) {
  // ClubCard has checked this already, but the type of item still allows a missing club, and this
  // check narrows it.
  if (!club) return null;
  // With 12 members and the sign '一起跑步' the line reads '12成员｜一起跑步'; with an empty sign the bar is
  // left out too.
  return (
    <div className={styles.club} data-common={clubType === ClubType.COMMON}>
      <Avatar url={club.avatarUrl} size={48} />
      <div className={styles.texts}>
        <h3 className={styles.heading}>
          <button type="button" className={styles.open} onClick={() => openClubHomePage(club.id)}>
            {club.name}
          </button>
          {indicators.map(({ type, url }) => (
            <AppImage key={type} src={url} width={16} height={16} fit="contain" />
          ))}
        </h3>
        <p className={styles.sign}>
          {memberCount}成员{club.sign && `｜${club.sign}`}
        </p>
      </div>
      <span className={styles.visit} aria-hidden>
        去看看
      </span>
    </div>
  );
}
