/*
 * Draws a campaign and its post as one card for lists. Both come in as props, while the club
 * statistics, the skin and the participants are looked up by id in shared answer caches, so these
 * parts can be missing at first and appear later. The title is the button that opens the post. The
 * time label and the other sections are small components, each with the lookups it needs.
 */
import { memo, useRef } from 'react';
import { usePresentTime } from '#/navigation/pageHooks';
import { SkinPosition } from '#/proto/gen/brand_pb';
import type { Campaign, Post } from '#/proto/gen/peltra/campaign_pb';
import type { ObjectInfo } from '#/proto/gen/peltra/common_pb';
import { cachedOperationalConfig } from '#/services/operationalConfig';
import { AppImage } from '#/widgets/image/AppImage';
import { DistanceLabel } from '#/widgets/location/DistanceLabel';
import { previewOf, readCrop } from '#/widgets/media/thumbnails';
import { Avatar } from '#/widgets/people/Avatar';
import { useAnswerOf } from '#/widgets/viewModel/AnswerCache';
import { openPostFromCard } from '../routes';
import { useBrandSkinImage } from './brandSkins';
import { clubStatistics } from './campaignFacts';
import type { CampaignItem } from './campaignItem';
import {
  type CampaignStage,
  campaignStageAt,
  describeClubStatistics,
  formatCardTime,
} from './cardTexts';
import { useExposureReport } from './exposure/useExposureReport';
import styles from './feedItemCard.module.css';
import { ParticipantsSummary } from './ParticipantsSummary';

const stageNames: Record<CampaignStage, string> = {
  joining: '报名中',
  ongoing: '进行中',
  over: '已结束',
};

/** The card of a campaign in all lists. */
export const FeedItemCard = memo(function FeedItemCard({ post, campaign }: CampaignItem) {
  // The exposure report observes this element, so the ref has to stay on the card's outer element.
  // Without an element, no view is reported.
  const card = useRef<HTMLElement>(null);
  useExposureReport(card, { postId: post.id, campaignId: campaign.id });
  // Undefined until the skin is loaded, after its end, or if it has no picture for this position.
  // The card then has no top picture.
  const skinTop = useBrandSkinImage(post.skinId, SkinPosition.POST_HEADER);

  return (
    <article ref={card} className={styles.card}>
      {skinTop && <AppImage className={styles.skinTop} src={skinTop} />}
      <CardAuthor post={post} />
      <h3 className={styles.title}>
        <button
          type="button"
          className={styles.open}
          onClick={() => openPostFromCard(post, campaign)}
        >
          <span>{campaign.title}</span>
        </button>
      </h3>
      <p className={styles.when}>
        <Stage campaign={campaign} />
        {formatCardTime(campaign)}
        {post.poi && (
          <>
            {' | '}
            <DistanceLabel
              className={styles.place}
              place={post.poi.locationGcj02}
              text={post.poi.name}
            />
          </>
        )}
      </p>
      <CardPictures pictures={post.images} />
      <CardParticipants post={post} />
    </article>
  );
});

/**
 * Reads the present time here and not in `FeedItemCard`, so a render caused by that hook stays
 * within this label.
 */
function Stage({ campaign }: { campaign: Campaign }) {
  const stage = campaignStageAt(campaign, usePresentTime());
  return (
    <span className={styles.stage} data-stage={stage}>
      {stageNames[stage]}
    </span>
  );
}

/**
 * Both the statistics and the tags are optional: the line still shows the author if neither is
 * there.
 */
function CardAuthor({ post: { author, clubId, tagIds } }: { post: Post }) {
  const statistics = useAnswerOf(clubStatistics, clubId);
  // Without a cached config there are no tags. Filtering the config's list and not `tagIds` puts
  // the tags in the config's order and drops ids that it doesn't know.
  const tags = (cachedOperationalConfig()?.postTags ?? [])
    .filter(({ id }) => tagIds.includes(id))
    .map(({ name }) => `#${name}`);
  return (
    <div className={styles.author}>
      <Avatar className={styles.avatar} url={author?.avatarUrl} size={20} />
      <span className={styles.nickname}>{author?.nickname}</span>
      <span className={styles.tags}>
        {statistics && <b>{describeClubStatistics(statistics)}</b>}
        {tags.join(' ')}
      </span>
    </div>
  );
}

/**
 * Shows at most three pictures: of five, the first three. Without pictures the whole row is left
 * out, not just its content.
 */
function CardPictures({ pictures }: { pictures: ObjectInfo[] }) {
  if (pictures.length === 0) return null;
  return (
    <div className={styles.pictures}>
      {pictures.slice(0, 3).map((picture) => (
        <AppImage
          key={picture.id}
          className={styles.picture}
          shownWidth={120}
          src={previewOf(picture)}
          crop={readCrop(picture, 1)}
        />
      ))}
    </div>
  );
}

/**
 * Uses the same skin id as the top of the card but another position, so a skin may fill one place
 * and not the other. The label at the end is a plain text hidden from screen readers, not a
 * control.
 */
function CardParticipants({ post: { id, skinId } }: { post: Post }) {
  const skin = useBrandSkinImage(skinId, SkinPosition.POST_BTN_BACKGROUND);
  return (
    <div className={styles.bottom}>
      {skin && <AppImage className={styles.skinBottom} src={skin} />}
      <ParticipantsSummary postId={id} avatarSize={24} />
      <span className={styles.join} aria-hidden>
        上车
      </span>
    </div>
  );
}
