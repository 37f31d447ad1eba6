/*
 * Shows participation records as list items, one plain and one with answer buttons as its child,
 * plus the loading skeleton. The records are protobuf messages with fixed texts and a shared
 * creation time.
 */
import { create } from '@bufbuild/protobuf';
import { timestampFromDate } from '@bufbuild/protobuf/wkt';
import { AnswerButtons } from '#/club/messages/AnswerButtons';
import { ClubBadge } from '#/club/shared/ClubBadge';
import {
  ParticipatedRecordItem,
  ParticipatedRecordSkeleton,
} from '#/post/shared/records/ParticipatedRecordItem';
import {
  ParticipatedRecordKind,
  ParticipatedRecordSchema,
} from '#/proto/gen/peltra/participant_pb';
import { Skeleton } from '#/widgets/stateViews/Skeleton';
import { showTextToast } from '#/widgets/toast/toasts';
import { pictures } from './samples';

/**
 * Months count from zero, so 4 is May: this is 2 May 2026, 09:30 in the browser's time zone.
 */
const createTime = timestampFromDate(new Date(2026, 4, 2, 9, 30));

/**
 * No kind is given, so the message keeps the schema's default.
 */
const joined = create(ParticipatedRecordSchema, {
  title: '山里的小满报名成功',
  content: '5月9日 08:30，九溪公交站集合',
  campaignInfo: { campaignTitle: '九溪烟树 · 轻徒步', campaignPicUrl: pictures.wide },
  createTime,
});

/**
 * This record leaves out the campaign picture and has an empty reason, while its title is too long
 * for one line.
 */
const refundAsked = create(ParticipatedRecordSchema, {
  kind: ParticipatedRecordKind.C_APPLY_REFUND,
  title: '名字特别特别长的一位徒步爱好者申请退款',
  content: '5月9日 08:30，九溪公交站集合',
  campaignInfo: { campaignTitle: '标题很长很长的一次活动，长到一行怎么也放不下，只好省略' },
  requestInfo: { price: { value: '10.50' } },
  refundInfo: { ticketCount: 1, reason: '' },
  createTime,
});

const press = () => showTextToast('按下了');

export const examples = {
  ParticipatedRecordItem: <ParticipatedRecordItem record={joined} />,
  'ParticipatedRecordItem of somebody who wants their money back': (
    <ParticipatedRecordItem record={refundAsked}>
      <AnswerButtons onAgree={press} onRefuse={press} />
    </ParticipatedRecordItem>
  ),
  ParticipatedRecordSkeleton: (
    <Skeleton>
      <ParticipatedRecordSkeleton />
    </Skeleton>
  ),
  ClubBadge: <ClubBadge />,
};
