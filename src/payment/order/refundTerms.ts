import { effectiveRefundPolicy, type RefundRules } from '#/post/shared/refund/refundTiers';
import { DateDisplayFormat, formatDateWithPattern, readTime } from '#/widgets/format/dateTime';
import { computeTicketPrice } from '../shared/placedOrder';
import type { PlaceOrderData } from './placeOrderData';

const dayMs = 86_400_000;

/** Says when the organiser gets the money. */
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
 * The rules of the chosen group, which can be stricter than those of the campaign. On the waiting list, they apply as
 * soon as the person has a place.
 */
export function selectRefundRules({ summary, order }: PlaceOrderData): RefundRules {
  const { startTime, quitDeadline, refundPolicy } = summary;
  const policy = effectiveRefundPolicy({ startTime, quitDeadline, refundPolicy });
  const price = order ? computeTicketPrice(order) : summary.price;
  return { policy, startTime, price, deadline: quitDeadline };
}
