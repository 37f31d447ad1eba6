/*
 * Draws one participation record: a button to its campaign, a heading with title and time, the
 * reason, and then whatever buttons the caller passes as children. The record holds all the data,
 * so nothing is loaded here. Its nested parts may be missing, and their texts then stay empty. The
 * skeleton repeats the layout with the same styles.
 */
import { timestampDate } from '@bufbuild/protobuf/wkt';
import { ChevronRight } from 'lucide-react';
import type { ReactNode } from 'react';
import { type ParticipatedRecord, ParticipatedRecordKind } from '#/proto/gen/peltra/participant_pb';
import { DateDisplayFormat, formatDateWithPattern } from '#/widgets/format/dateTime';
import { formatPrice } from '#/widgets/format/price';
import { AppImage } from '#/widgets/image/AppImage';
import { SkeletonText } from '#/widgets/stateViews/Skeleton';
import { openPostDetail } from '../../routes';
import styles from './participatedRecord.module.css';
import { RecordReasonText } from './RecordReasonText';

interface ParticipatedRecordItemProps {
  record: ParticipatedRecord;
  /** The buttons of the record. */
  children?: ReactNode;
}

/** An event between a participant and a campaign, such as a refund. */
export function ParticipatedRecordItem({ record, children }: ParticipatedRecordItemProps) {
  const { campaignInfo, requestInfo, title, kind, createTime } = record;
  // Of all kinds, only a request for a refund shows an amount. It is the price in `requestInfo`,
  // the part that also names the campaign.
  const isRefundAsked = kind === ParticipatedRecordKind.C_APPLY_REFUND;
  // The article as a whole isn't clickable. The campaign button and the caller's buttons are
  // siblings, because HTML allows no button within a button.
  return (
    <article className={styles.record}>
      <button
        type="button"
        className={styles.campaign}
        onClick={() => openPostDetail({ campaignId: requestInfo?.campaignId ?? '' })}
      >
        <AppImage src={campaignInfo?.campaignPicUrl} width={36} height={36} radius={4} />
        <span className={styles.campaignTitle}>{campaignInfo?.campaignTitle}</span>
        <ChevronRight size={16} aria-hidden />
      </button>
      <div className={styles.heading}>
        <h2>{title}</h2>
        {isRefundAsked && <span className={styles.refund}>¥{formatPrice(requestInfo?.price)}</span>}
        {createTime && (
          <time>{formatDateWithPattern(timestampDate(createTime), DateDisplayFormat.medium)}</time>
        )}
      </div>
      <RecordReasonText record={record} />
      {children}
    </article>
  );
}

/**
 * Has a plain box where the record has its button, so there is nothing to click or focus while
 * loading. The picture keeps its size of 36 by 36 and has to change together with the one above.
 */
export function ParticipatedRecordSkeleton() {
  return (
    <div className={styles.record}>
      <div className={styles.campaign}>
        <AppImage src={undefined} width={36} height={36} radius={4} />
        <span className={styles.campaignTitle}>
          <SkeletonText width={160} />
        </span>
      </div>
      <div className={styles.heading}>
        <SkeletonText width={100} />
      </div>
      <SkeletonText width="85%" />
    </div>
  );
}
