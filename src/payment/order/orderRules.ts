import { type Timestamp, timestampMs } from '@bufbuild/protobuf/wkt';
import { hasWaitingEnded } from '#/post/shared/waitingList';
import { CampaignStatus } from '#/proto/gen/peltra/campaign_pb';
import type { IdentityInfo } from '#/proto/gen/peltra/identity_pb';
import type { Questionnaire } from '#/proto/gen/questionnaire_pb';
import type { TicketWalletRouteArgs } from '#/ticket/routes';
import { formatYuan, isPayable } from '#/widgets/format/price';
import { OrderStatus } from '../shared/orderStatus';
import type { PayMethod } from '../shared/payOrder';
import type { PlaceOrderData } from './placeOrderData';

/** What the person decides on the order page. */
export interface OrderChoices {
  ticketCount: number;
  payMethod: PayMethod;
  hasConsented: boolean;
  /** Who is insured. */
  identities: readonly IdentityInfo[];
  /** With its answers. */
  questionnaire?: Questionnaire | undefined;
}

/** Those that may still be had: of the waiting list when there are no others. */
export const countRemaining = ({ isWaiting, remainCount, remainOverbookCount }: PlaceOrderData) =>
  isWaiting ? remainOverbookCount : remainCount;

/** Without a limit for each person, somebody on the waiting list takes one ticket at a time. */
export function findMaxTicketCount(data: PlaceOrderData): number {
  const { ticketCountLimit } = data.summary;
  return ticketCountLimit === 0
    ? data.remainCount
    : Math.min(ticketCountLimit, countRemaining(data));
}

/** An order has its count; before that, places may have gone since the person chose. */
export function countTickets(data: PlaceOrderData, { ticketCount }: OrderChoices): number {
  return data.order?.ticketCount ?? Math.max(1, Math.min(ticketCount, findMaxTicketCount(data)));
}

/** In fen. */
export function computeAmount(data: PlaceOrderData, choices: OrderChoices): number {
  return data.order?.totalPrice ?? data.summary.price * countTickets(data, choices);
}

/** Why nobody can sign up at this moment. A time that isn't set keeps nobody out. */
export function findClosure({ summary, isWaiting }: PlaceOrderData, now: Date): string | undefined {
  const { status, startJoinTime, joinDeadline, startTime, endTime } = summary;
  const isPast = (time: Timestamp | undefined) =>
    time !== undefined && timestampMs(time) <= now.getTime();

  if (isPast(endTime)) return '活动已结束';
  if (status === CampaignStatus.ENDED || status === CampaignStatus.BLOCKED) return '活动已取消';
  if (isPast(startTime)) return '活动已开始';
  if (startJoinTime && !isPast(startJoinTime)) return '报名未开始';
  if (isPast(joinDeadline)) return '报名已截止';
  return isWaiting && hasWaitingEnded(startTime, now) ? '候补已截止' : undefined;
}

export type ConfirmAction = 'pay' | 'showTickets' | 'startOver' | 'none';

export interface ConfirmButtonState {
  label: string;
  action: ConfirmAction;
}

export function describeConfirmButton(
  data: PlaceOrderData,
  choices: OrderChoices,
  now: Date,
): ConfirmButtonState {
  const closure = findClosure(data, now);
  switch (data.order?.status) {
    case undefined:
      if (closure) return { label: closure, action: 'none' };
      if (countRemaining(data) <= 0) return { label: '已满座', action: 'none' };
      break;
    case OrderStatus.create:
      break;
    case OrderStatus.pay:
      return { label: '已支付，查看车票', action: 'showTickets' };
    case OrderStatus.cancel:
    case OrderStatus.close:
      if (closure) return { label: closure, action: 'none' };
      return { label: '订单已关闭，重新报名', action: 'startOver' };
    default:
      return { label: '处理中', action: 'none' };
  }
  const amount = computeAmount(data, choices);
  const action = isPayable(amount) ? 'pay' : 'none';
  return { label: `确认支付 ¥${formatYuan(amount)}`, action };
}

export const lacksConsent = ({ summary }: PlaceOrderData, { hasConsented }: OrderChoices) =>
  summary.requireConsent && !hasConsented;

/** Campaigns of other kinds ask for nothing in advance. */
const kindWithChecks = 1;

/** What the person has yet to do before an order can be made or paid, in words. */
export function findMissing(data: PlaceOrderData, choices: OrderChoices): string | undefined {
  const { summary, order } = data;
  if (lacksConsent(data, choices)) return '由于本活动特殊性，勾选后授权主理人查看手机号';
  if (order || summary.kind !== kindWithChecks) return undefined;

  const ticketCount = countTickets(data, choices);
  const insuredCount = choices.identities.length;
  if (summary.hasInsurance && summary.requireInsurance) {
    if (insuredCount === 0) return '请先选择报名人';
    if (insuredCount !== ticketCount) return '报名人数必须等于票数';
  }
  if (insuredCount > ticketCount) return '选择人数不能大于票数';
  const needsAnswers = summary.questionnaireId !== '' && summary.requireQuestionnaire;
  return needsAnswers && !choices.questionnaire ? '请先填写问卷' : undefined;
}

/** The wallet offers the insurance of this ticket to whoever could go without it. */
export function chooseWallet({ summary, order }: PlaceOrderData): TicketWalletRouteArgs {
  const { campaignId, hasInsurance, requireInsurance } = summary;
  const isOffered = hasInsurance && !requireInsurance && order && order.totalPrice > 0;
  if (!isOffered) return { isArchivedTickets: false };
  const { participantId } = order;
  return { isArchivedTickets: false, campaignID: campaignId, participantId };
}
