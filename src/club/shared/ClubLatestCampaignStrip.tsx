/*
 * Renders a button with the picture, title and participants of a club's latest campaign. The
 * answer comes from a cache under the club id, and the present time decides whether the badge is
 * shown. The same post and campaign go along as a preview when a tap opens the detail page.
 */
import { usePresentTime } from '#/navigation/pageHooks';
import { openPostDetail } from '#/post/routes';
import { clubLatestCampaigns } from '#/post/shared/campaignFacts';
import { campaignStageAt } from '#/post/shared/cardTexts';
import { ParticipantsSummary } from '#/post/shared/ParticipantsSummary';
import { AppImage } from '#/widgets/image/AppImage';
import { previewOf } from '#/widgets/media/thumbnails';
import { useAnswerOf } from '#/widgets/viewModel/AnswerCache';
import styles from './clubLatestCampaignStrip.module.css';

/** The next campaign of a club. Keeps its height while it loads. */
export function ClubLatestCampaignStrip({ clubId }: { clubId: string }) {
  const latest = useAnswerOf(clubLatestCampaigns, clubId);
  const now = usePresentTime();
  if (!latest) return <div className={styles.strip} />;
  const { post, campaign } = latest;
  // An answer without a post id or a campaign title removes the strip, unlike a missing answer,
  // which leaves the empty box.
  if (!post?.id || !campaign?.title) return null;
  // A post without images leaves `picture` undefined; the check in the JSX then skips `previewOf`
  // and the image gets no source.
  const [picture] = post.images;
  return (
    <button
      type="button"
      className={styles.strip}
      onClick={() => openPostDetail({ postId: post.id, preview: { post, campaign } })}
    >
      <AppImage src={picture && previewOf(picture)} width={56} height={40} radius={4} />
      <span className={styles.texts}>
        <span className={styles.title}>
          {campaignStageAt(campaign, now) === 'joining' && (
            <span className={styles.badge}>报名中</span>
          )}
          <span>{campaign.title}</span>
        </span>
        <ParticipantsSummary postId={post.id} avatarSize={20} />
      </span>
    </button>
  );
}
