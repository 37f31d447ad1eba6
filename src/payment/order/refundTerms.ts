import { effectiveRefundPolicy, type RefundRules } from '#/post/shared/refund/refundTiers';
import { DateDisplayFormat, formatDateWithPattern, readTime } from '#/widgets/format/dateTime';
import { computeTicketPrice } from '../shared/placedOrder';
import type { PlaceOrderData } from './placeOrderData';

const dayMs = 86_400_000;

/** When the organiser gets the money, until which moment it is safe. */
export function describePayout({ summary, isWaiting }: PlaceOrderData): string {
  const start = readTime(summary.startTime);
  const latest = start ? new Date(start.getTime() + dayMs) : undefined;
  const day = latest ? formatDateWithPattern(latest, DateDisplayFormat.medium3) : '';
  const payout = `活动费用在验票时或${day}后支付给主理人`;
  return isWaiting
    ? `${payout}\n将根据候补付款顺序自动补位。候补成功前，随时可退，遵照以下活动退款规则：`
    : payout;
}

/**
 * Those of the group that is bought, which can be stricter than those of the whole campaign. Somebody on the
 * waiting list leaves by them as soon as they have a place.
 */
export function selectRefundRules({ summary, order }: PlaceOrderData): RefundRules {
  const { startTime, quitDeadline, refundPolicy } = summary;
  const policy = effectiveRefundPolicy({ startTime, quitDeadline, refundPolicy });
  const price = order ? computeTicketPrice(order) : summary.price;
  return { policy, startTime, price, deadline: quitDeadline };
}
