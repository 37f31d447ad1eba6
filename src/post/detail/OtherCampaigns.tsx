/*
 * Shows a grid of campaigns under a title, or nothing when there are none. Each card has a cover,
 * a badge while people can join, the day with the title, and a summary of the participants. A tap
 * opens the campaign's page and hands it the post and campaign already loaded, as a preview.
 */
import { timestampDate } from '@bufbuild/protobuf/wkt';
import { DateDisplayFormat, formatDateWithPattern } from '#/widgets/format/dateTime';
import { AppImage } from '#/widgets/image/AppImage';
import { previewOf, readCrop } from '#/widgets/media/thumbnails';
import { openPostDetail } from '../routes';
import type { CampaignItem } from '../shared/campaignItem';
import { campaignStageAt } from '../shared/cardTexts';
import { ParticipantsSummary } from '../shared/ParticipantsSummary';
import styles from './otherCampaigns.module.css';
import { SectionCard } from './SectionCard';

/** Width divided by height, as in the CSS. */
const cardRatio = 0.72;

export function OtherCampaigns({ campaigns }: { campaigns: readonly CampaignItem[] }) {
  if (campaigns.length === 0) return null;
  return (
    <SectionCard title="其他活动">
      <div className={styles.grid}>
        {campaigns.map((item) => (
          <OtherCampaignCard key={item.post.id} item={item} />
        ))}
      </div>
    </SectionCard>
  );
}

/**
 * The badge depends on the time at which the card renders, so it doesn't change until the card
 * renders again.
 */
function OtherCampaignCard({ item: { post, campaign } }: { item: CampaignItem }) {
  const { startTime, title } = campaign;
  // Undefined for a post without images. The image then gets neither a source nor a crop.
  const [cover] = post.images;
  // Undefined without a start time. The panel then shows the title alone, without the day and the
  // bar before it.
  const day =
    startTime && formatDateWithPattern(timestampDate(startTime), DateDisplayFormat.weekMonth);
  return (
    <button
      type="button"
      className={styles.card}
      onClick={() => openPostDetail({ postId: post.id, preview: { post, campaign } })}
    >
      <AppImage
        className={styles.cover}
        shownWidth={160}
        src={cover && previewOf(cover)}
        crop={cover && readCrop(cover, cardRatio)}
      />
      {campaignStageAt(campaign, new Date()) === 'joining' && (
        <span className={styles.badge}>报名中</span>
      )}
      <span className={styles.panel}>
        <span className={styles.title}>{day ? `${day} | ${title}` : title}</span>
        <ParticipantsSummary postId={post.id} avatarSize={20} />
      </span>
    </button>
  );
}
