import { type Timestamp, timestampDate } from '@bufbuild/protobuf/wkt';
import type { Campaign } from '#/proto/gen/peltra/campaign_pb';
import { DateDisplayFormat, formatDateWithPattern } from '#/widgets/format/dateTime';

export interface RefundOption {
  kind: 'waiting' | 'voluntary' | 'arranged';
  /** How much comes back, and until when. */
  terms: string;
  /**
   * `confirm` and `reason` ask for all of the price, the second with a reason, since the organiser
   * decides; `quote` pays what the policy leaves.
   */
  road: 'confirm' | 'reason' | 'quote';
}

const hourMs = 3_600_000;

type RefundTerms = Pick<Campaign, 'refundPolicy' | 'startTime' | 'quitDeadline'>;

/** The whole price comes back without anybody's consent. */
export const isRefundedAtOnce = ({ quitDeadline }: RefundTerms, isWaiting: boolean, now: Date) =>
  isWaiting || toDate(quitDeadline) >= now;

/** The ways out of a paid ticket at this moment, for the group that was bought. */
export function listRefundOptions(
  campaign: RefundTerms,
  isWaiting: boolean,
  now: Date,
): RefundOption[] {
  if (isWaiting) return [{ kind: 'waiting', terms: '', road: 'confirm' }];
  const request = isRefundedAtOnce(campaign, false, now) ? 'confirm' : 'reason';
  const arranged: RefundOption = {
    kind: 'arranged',
    terms: '需审核，符合主理人要求的可以退款',
    road: request,
  };

  const start = toDate(campaign.startTime);
  const [tier] = [...(campaign.refundPolicy?.items ?? [])].sort(
    (first, second) => second.hoursBefore - first.hoursBefore,
  );
  if (!tier || now > start) return [arranged];
  const lastFullRefund = new Date(start.getTime() - tier.hoursBefore * hourMs);
  const isFull = now < lastFullRefund;
  const voluntary: RefundOption = {
    kind: 'voluntary',
    terms: isFull ? describeTier(lastFullRefund, 100) : describeTier(start, tier.refundPercent),
    road: isFull ? request : 'quote',
  };
  return [voluntary, arranged];
}

/** A time that isn't set has long passed. */
const toDate = (time: Timestamp | undefined) => (time ? timestampDate(time) : new Date(0));

const describeTier = (until: Date, percent: number) =>
  `${formatDateWithPattern(until, DateDisplayFormat.medium3)}前申请退款，退款比例${percent}%`;
