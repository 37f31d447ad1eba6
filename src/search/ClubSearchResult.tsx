/*
 * Draws one club that a search has found: a card that opens the club's page and, if the club has
 * an ongoing campaign, a strip that opens the post of its latest one. The card's facts come with
 * the search result, while the strip looks up its own by club id in the cache that the caller
 * hands down. The skin's banner and background are optional, and the rest is drawn without them.
 */
import { openClubHomePage } from '#/club/routes';
import { openPostDetail } from '#/post/routes';
import { useBrandSkinImage } from '#/post/shared/brandSkins';
import { ParticipantsSummary } from '#/post/shared/ParticipantsSummary';
import { SkinPosition } from '#/proto/gen/brand_pb';
import type { GetClubLatestCampaignResponse } from '#/proto/gen/peltra/campaign_reading_pb';
import { ClubType, type SearchClubResponse_Item } from '#/proto/gen/peltra/club_pb';
import { AppImage } from '#/widgets/image/AppImage';
import { previewOf } from '#/widgets/media/thumbnails';
import { type AnswerCache, useAnswerOf } from '#/widgets/viewModel/AnswerCache';
import styles from './clubSearchResult.module.css';

type LatestCampaigns = AnswerCache<GetClubLatestCampaignResponse>;

interface ClubSearchResultProps {
  result: SearchClubResponse_Item;
  latestCampaigns: LatestCampaigns;
}

/**
 * The strip is a component of its own because a hook may not stand behind a condition. This way
 * its lookup in the cache runs only for clubs with an ongoing campaign.
 */
export function ClubSearchResult({ result, latestCampaigns }: ClubSearchResultProps) {
  const { club, hasOngoingCampaign, skinId } = result;
  const background = useBrandSkinImage(skinId, SkinPosition.SEARCH_BACKGROUND);
  const banner = useBrandSkinImage(skinId, SkinPosition.SEARCH_PROMOTION);
  return (
    <article className={styles.result}>
      {banner && <AppImage className={styles.banner} src={banner} />}
      <div className={styles.content}>
        {background && <AppImage className={styles.background} src={background} />}
        <ClubSearchCard result={result} />
        {club && hasOngoingCampaign && (
          <ClubLatestCampaignStrip clubId={club.id} latestCampaigns={latestCampaigns} />
        )}
      </div>
    </article>
  );
}

function ClubSearchCard({
  result: { club, clubType, indicators, memberCount },
}: Pick<ClubSearchResultProps, 'result'>) {
  // A message field can be unset in Protobuf, and the name, the avatar and the id to open all come
  // from this one.
  if (!club) return null;
  // React writes data-common as the text "true" or "false". The attribute is there in both cases,
  // so styles must compare its value, not its presence.
  return (
    <div className={styles.club} data-common={clubType === ClubType.COMMON}>
      <AppImage src={club.avatarUrl} width={48} height={48} radius="circle" />
      <div className={styles.texts}>
        <h3 className={styles.heading}>
          <button type="button" className={styles.open} onClick={() => openClubHomePage(club.id)}>
            {club.name}
          </button>
          {indicators.map(({ type, url }) => (
            <AppImage key={type} className={styles.indicator} src={url} fit="contain" />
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

interface ClubLatestCampaignStripProps {
  clubId: string;
  latestCampaigns: LatestCampaigns;
}

/** What people can join next, once it is known. */
function ClubLatestCampaignStrip({ clubId, latestCampaigns }: ClubLatestCampaignStripProps) {
  const { post, campaign } = useAnswerOf(latestCampaigns, clubId) ?? {};
  // Both are undefined until the cache has an answer. An unset Protobuf text is '', so an answer
  // with an empty post or campaign also shows no strip, and the click below has a real post id.
  if (!post?.id || !campaign?.title) return null;
  // A post without images leaves this undefined. The check before previewOf then passes undefined
  // on as the image's source.
  const [picture] = post.images;
  return (
    <button
      type="button"
      className={styles.campaign}
      onClick={() => openPostDetail({ postId: post.id, preview: { post, campaign } })}
    >
      <AppImage src={picture && previewOf(picture)} width={56} height={40} radius={4} />
      <span className={styles.campaignTexts}>
        <span className={styles.campaignTitle}>
          <span className={styles.badge}>报名中</span>
          <span>{campaign.title}</span>
        </span>
        <ParticipantsSummary postId={post.id} avatarSize={20} />
      </span>
    </button>
  );
}
