/*
 * Draws the rows of the two profile feeds, campaigns and workouts, and the placeholder shown in
 * their style while loading. All of them share RecordFrame, which puts a date and an optional
 * company above the content, so that the timeline looks the same everywhere. A campaign row also
 * looks up its participants by post id, while a workout row takes the user id and the send action
 * from its feed's view model.
 */
import { CloudUpload } from 'lucide-react';
import type { ReactNode } from 'react';
import { openPostFromCard } from '#/post/routes';
import { participantsSummaries } from '#/post/shared/campaignFacts';
import type { CampaignItem } from '#/post/shared/campaignItem';
import { openPlayDetail } from '#/together/recording/routes';
import { WorkoutCard } from '#/together/recording/shared/WorkoutCard';
import { PillButton } from '#/widgets/controls/PillButton';
import { readTime } from '#/widgets/format/dateTime';
import { AppImage } from '#/widgets/image/AppImage';
import type { RowProps } from '#/widgets/list/ItemList';
import { previewOf } from '#/widgets/media/thumbnails';
import { AvatarStack } from '#/widgets/people/AvatarStack';
import { Skeleton, SkeletonText } from '#/widgets/stateViews/Skeleton';
import { useAnswerOf } from '#/widgets/viewModel/AnswerCache';
import type { WorkoutRecord, Workouts } from './feeds';
import styles from './records.module.css';
import { describeCompany, formatRecordDate } from './recordTexts';

interface RecordFrameProps {
  date: ReactNode;
  /**
   * Shown beside the date; workout rows and the skeleton leave it out.
   */
  company?: ReactNode;
  children: ReactNode;
}

/** One entry of the timeline. */
function RecordFrame({ date, company, children }: RecordFrameProps) {
  // Spans rather than divs, because the campaign and workout rows put this frame inside a button,
  // where HTML allows no block elements.
  return (
    <>
      <span className={styles.header}>
        <strong>{date}</strong>
        {company}
      </span>
      <span className={styles.body}>{children}</span>
    </>
  );
}

export function CampaignRecordRow({ item: { post, campaign } }: RowProps<CampaignItem>) {
  // Comes from a cache apart from the feed, so the row first appears without company and gets it
  // when the summary is there.
  const summary = useAnswerOf(participantsSummaries, post.id);
  // Undefined for a post without images; the image below then gets no source.
  const [picture] = post.images;
  const company = summary && (
    <span className={styles.company}>
      <AvatarStack urls={summary.avatarUrls} size={20} overlap={8} />
      {describeCompany(summary)}
    </span>
  );
  return (
    <button
      type="button"
      className={styles.record}
      onClick={() => openPostFromCard(post, campaign)}
    >
      <RecordFrame date={formatRecordDate(readTime(campaign.startTime))} company={company}>
        <span className={styles.campaign}>
          <AppImage src={picture && previewOf(picture)} width={120} height={120} />
          <span className={styles.texts}>
            <strong>{campaign.title}</strong>
            <small>{post.poi?.name}</small>
          </span>
        </span>
      </RecordFrame>
    </button>
  );
}

export function WorkoutRecordRow({
  item: { workout, isUnsent },
  model: { userId, send },
}: RowProps<WorkoutRecord, Workouts>) {
  const { id: activityId, createTime } = workout;
  // The send button is a sibling of the record button, not a child: HTML forbids nested buttons,
  // and a click on send would otherwise bubble up and open the details as well. After a successful
  // send the feed refreshes itself, and the button goes away once the workout is no longer listed
  // as unsent.
  return (
    <div className={styles.workout}>
      <button
        type="button"
        className={styles.record}
        onClick={() => openPlayDetail({ activityId, userId })}
      >
        <RecordFrame date={formatRecordDate(readTime(createTime))}>
          <WorkoutCard workout={workout} />
        </RecordFrame>
      </button>
      {isUnsent && (
        <PillButton
          className={styles.send}
          size="small"
          tone="dark"
          onClick={() => send(activityId)}
        >
          <CloudUpload size={16} aria-hidden />
          上传轨迹
        </PillButton>
      )}
    </div>
  );
}

export function RecordsSkeleton() {
  // Reuses the frame and the styles of the real rows, so that the layout shifts little when they
  // replace it.
  return (
    <Skeleton count={2}>
      <div className={styles.record}>
        <RecordFrame date={<SkeletonText width={64} />}>
          <AppImage src={undefined} className={styles.campaign} />
        </RecordFrame>
      </div>
    </Skeleton>
  );
}
