import { type Timestamp, timestampDate } from '@bufbuild/protobuf/wkt';
import type { Campaign } from '#/proto/gen/peltra/campaign_pb';
import { DateDisplayFormat, formatDateWithPattern } from '#/widgets/format/dateTime';

export interface RefundOption {
  kind: 'waiting' | 'voluntary' | 'arranged';
  /** The conditions of the refund, as text. */
  terms: string;
  /**
   * `confirm` and `reason` request the full price; `reason` also asks for a reason, since the organiser decides.
   * `quote` refunds the part that the policy allows.
   */
  road: 'confirm' | 'reason' | 'quote';
}

const hourMs = 3_600_000;

type RefundTerms = Pick<Campaign, 'refundPolicy' | 'startTime' | 'quitDeadline'>;

/** True if the full price is refunded without approval. */
export const isRefundedAtOnce = ({ quitDeadline }: RefundTerms, isWaiting: boolean, now: Date) =>
  isWaiting || toDate(quitDeadline) >= now;

/** The present ways to return a paid ticket, by the rules of its group. */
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
  if (now > start) return [arranged];
  const [tier] = [...(campaign.refundPolicy?.items ?? [])].sort(
    (first, second) => second.hoursBefore - first.hoursBefore,
  );
  const lastFullRefund = tier
    ? new Date(start.getTime() - tier.hoursBefore * hourMs)
    : toDate(campaign.quitDeadline);
  if (now < lastFullRefund) {
    const terms = describeTier(lastFullRefund, 100);
    return [{ kind: 'voluntary', terms, road: request }, arranged];
  }
  if (!tier) return [arranged];
  return [
    { kind: 'voluntary', terms: describeTier(start, tier.refundPercent), road: 'quote' },
    arranged,
  ];
}

/** An unset time counts as past. */
const toDate = (time: Timestamp | undefined) => (time ? timestampDate(time) : new Date(0));

const describeTier = (until: Date, percent: number) =>
  `${formatDateWithPattern(until, DateDisplayFormat.medium3)}前申请退款，退款比例${percent}%`;
