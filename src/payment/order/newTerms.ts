import { formatCampaignTimeRange } from '#/post/shared/campaignTimes';
import { describeRefundRules } from '#/post/shared/refund/refundTiers';
import { noValue } from '#/widgets/format/numbers';
import { formatYuan } from '#/widgets/format/price';
import type { PlaceOrderData } from './placeOrderData';
import { selectRefundRules } from './refundTerms';

/** The terms that have changed since the page was shown, one in each line. Empty if there are none. */
export function describeNewTerms(
  shown: PlaceOrderData,
  current: PlaceOrderData,
  now: Date,
): string {
  const before = listTerms(shown, now);
  const lines = listTerms(current, now).filter((line, index) => line !== before[index]);
  // The only group has no name until there is a second one.
  const hasNewName =
    shown.summary.groupName && current.summary.groupName !== shown.summary.groupName;
  if (hasNewName) lines.unshift(`分组：${current.summary.groupName}`);
  // An order keeps its price.
  const hasNewPrice = !current.order && current.summary.price !== shown.summary.price;
  if (hasNewPrice) lines.push(`票价：¥${formatYuan(current.summary.price)}`);
  return lines.join('\n');
}

const listTerms = (data: PlaceOrderData, now: Date): string[] => [
  `时间：${formatCampaignTimeRange(data.summary)}`,
  `地点：${data.summary.placeName}`,
  `退款：${describeRefund(data, now)}`,
  `保险：${data.summary.hasInsurance ? '赠送意外伤害保险' : '不再赠送，请自行投保'}`,
];

/** Without the last row, which follows from the others, unless it is the only one that still applies. */
function describeRefund(data: PlaceOrderData, now: Date): string {
  const { policy, startTime, deadline } = selectRefundRules(data);
  const table = describeRefundRules({ policy, startTime, deadline }, now);
  const rows = table?.rows.filter(({ isExpired }) => !isExpired) ?? [];
  const telling = rows.length > 1 ? rows.slice(0, -1) : rows;
  return telling.map(({ cells }) => cells.join(' ')).join('，') || noValue;
}
