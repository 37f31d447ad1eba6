import { timestampDate } from '@bufbuild/protobuf/wkt';
import { useAnswerOf } from '#/widgets/campaign/AnswerCache';
import { participantsSummaries } from '#/widgets/campaign/campaignFacts';
import { campaignStageAt } from '#/widgets/campaign/cardTexts';
import { DateDisplayFormat, formatDateWithPattern } from '#/widgets/format/dateTime';
import { AppImage } from '#/widgets/image/AppImage';
import { AvatarStack } from '#/widgets/people/AvatarStack';
import { openPostDetail } from '../routes';
import { readThumbnail } from './detailPictures';
import type { OtherCampaignItem } from './otherCampaigns';
import styles from './otherCampaigns.module.css';
import { SectionCard } from './SectionCard';

export function OtherCampaigns({ campaigns }: { campaigns: readonly OtherCampaignItem[] }) {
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

function OtherCampaignCard({ item: { post, campaign } }: { item: OtherCampaignItem }) {
  const { startTime, title } = campaign;
  const [cover] = post.images;
  const summary = useAnswerOf(participantsSummaries, post.id);
  const day =
    startTime && formatDateWithPattern(timestampDate(startTime), DateDisplayFormat.weekMonth);
  return (
    <button
      type="button"
      className={styles.card}
      onClick={() => openPostDetail({ postId: post.id }, { post, campaign })}
    >
      <AppImage className={styles.cover} src={cover && readThumbnail(cover.choice)} />
      {campaignStageAt(campaign, new Date()) === 'joining' && (
        <span className={styles.badge}>报名中</span>
      )}
      <span className={styles.panel}>
        <span className={styles.title}>{day ? `${day} | ${title}` : title}</span>
        <span className={styles.people}>
          <AvatarStack urls={summary?.avatarUrls ?? []} size={20} overlap={8} />
          {summary && summary.participantsCount > 0 && `${summary.participantsCount}人已上车`}
        </span>
      </span>
    </button>
  );
}
