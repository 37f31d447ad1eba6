import { create } from '@bufbuild/protobuf';
import { type Timestamp, timestampDate } from '@bufbuild/protobuf/wkt';
import {
  type Campaign,
  type RefundPolicy,
  RefundPolicySchema,
} from '#/proto/gen/peltra/campaign_pb';
import { DateDisplayFormat, formatDateWithPattern } from '#/widgets/format/dateTime';
import { formatYuan } from '#/widgets/format/price';

/** Returns the policy for refunds without the organiser's consent. Undefined if the organiser decides. */
export function effectiveRefundPolicy({
  refundPolicy,
  quitDeadline,
  startTime,
}: Pick<Campaign, 'refundPolicy' | 'quitDeadline' | 'startTime'>): RefundPolicy | undefined {
  if (refundPolicy?.items.length) return refundPolicy;
  if (quitDeadline?.seconds !== startTime?.seconds) return undefined;
  return create(RefundPolicySchema, { items: [{ hoursBefore: 0, refundPercent: 100 }] });
}

export interface RefundRules {
  policy?: RefundPolicy | undefined;
  startTime: Timestamp | undefined;
  /** The price of one ticket, in fen. If set, the table also shows amounts. */
  price?: number;
  /** The end of free cancellation, for a campaign without a policy. */
  deadline?: Timestamp | undefined;
}

export interface RefundTierRow {
  cells: string[];
  /** True if the time of this row is over. */
  isExpired: boolean;
}

export interface RefundTable {
  header: string[];
  rows: RefundTierRow[];
}

const hourMs = 3_600_000;

/** Returns undefined if neither the policy nor the deadline is known. */
export function describeRefundRules(
  { policy, startTime, price, deadline }: RefundRules,
  now: Date,
): RefundTable | undefined {
  const [tier] = [...(policy?.items ?? [])].sort((a, b) => b.hoursBefore - a.hoursBefore);
  if (tier && startTime) return describePolicy(tier, timestampDate(startTime), price, now);
  return deadline && describeDeadline(timestampDate(deadline), now);
}

function describePolicy(
  { hoursBefore, refundPercent }: RefundPolicy['items'][number],
  start: Date,
  price: number | undefined,
  now: Date,
): RefundTable {
  const lastFullRefund = new Date(start.getTime() - hoursBefore * hourMs);
  const toRow = (time: string, ratio: string, amount: string, isExpired = false) => ({
    cells: price === undefined ? [time, ratio] : [time, ratio, amount],
    isExpired,
  });

  const fullPrice = `￥${formatYuan(price ?? 0)}`;
  const partOfPrice = `￥${formatYuan(Math.round(((price ?? 0) * refundPercent) / 100))}`;
  const rows = [toRow(`${formatTime(lastFullRefund)}前`, '100%', fullPrice, now > lastFullRefund)];
  if (hoursBefore !== 0) {
    rows.push(toRow(`${formatTime(start)}前`, `${refundPercent}%`, partOfPrice, now > start));
  }
  rows.push(toRow(`${formatTime(start)}后`, '0%', '￥0'));
  const header = ['申请退款时间', '退款比例'];
  return { header: price === undefined ? header : [...header, '退款金额'], rows };
}

function describeDeadline(deadline: Date, now: Date): RefundTable {
  return {
    header: ['申请退款时间', '退款规则'],
    rows: [
      { cells: [`${formatTime(deadline)}前`, '随时可退'], isExpired: now > deadline },
      { cells: [`${formatTime(deadline)}后`, '特殊原因协商'], isExpired: false },
    ],
  };
}

function formatTime(time: Date): string {
  return formatDateWithPattern(time, DateDisplayFormat.medium3);
}
