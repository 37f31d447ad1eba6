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

/** The person's choices on the order page. */
export interface OrderChoices {
  ticketCount: number;
  payMethod: PayMethod;
  hasConsented: boolean;
  /** The people to insure. */
  identities: readonly IdentityInfo[];
  /** Includes the answers. */
  questionnaire?: Questionnaire | undefined;
}

/** The free places, or those on the waiting list while the person can only join that. */
export const countRemaining = ({ isWaiting, remainCount, remainOverbookCount }: PlaceOrderData) =>
  isWaiting ? remainOverbookCount : remainCount;

/** On the waiting list without a limit for each person, this is 0, and `countTickets` makes it one ticket. */
export function findMaxTicketCount(data: PlaceOrderData): number {
  const { ticketCountLimit } = data.summary;
  return ticketCountLimit === 0
    ? data.remainCount
    : Math.min(ticketCountLimit, countRemaining(data));
}

/** The count of the order. Before that, the chosen count, limited by the places that are left. */
export function countTickets(data: PlaceOrderData, { ticketCount }: OrderChoices): number {
  return data.order?.ticketCount ?? Math.max(1, Math.min(ticketCount, findMaxTicketCount(data)));
}

/** In fen. */
export function computeAmount(data: PlaceOrderData, choices: OrderChoices): number {
  return data.order?.totalPrice ?? data.summary.price * countTickets(data, choices);
}

/** Why sign-up is closed; undefined if it is open. An unset time closes nothing. */
function findClosure({ summary, isWaiting }: PlaceOrderData, now: Date): string | undefined {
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

const hasBegun = ({ summary: { startTime } }: PlaceOrderData, now: Date) =>
  startTime !== undefined && timestampMs(startTime) <= now.getTime();

export type ConfirmAction = 'pay' | 'finish' | 'startOver' | 'none';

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
      // The order keeps its places beyond the sign-up deadline, but nobody joins after the start.
      if (closure && hasBegun(data, now)) return { label: closure, action: 'none' };
      break;
    case OrderStatus.pay:
      return { label: '已支付，查看车票', action: 'finish' };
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

/** Other kinds of campaigns require no input before the order. */
const kindWithChecks = 1;

/** The first thing that the person must do before they can order or pay, as text. */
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

/** The arguments of the wallet. Names this ticket if its insurance is optional, though the wallet doesn't use that yet. */
export function chooseWallet({ summary, order }: PlaceOrderData): TicketWalletRouteArgs {
  const { campaignId, hasInsurance, requireInsurance } = summary;
  const isOffered = hasInsurance && !requireInsurance && order && order.totalPrice > 0;
  if (!isOffered) return { isArchivedTickets: false };
  const { participantId } = order;
  return { isArchivedTickets: false, campaignID: campaignId, participantId };
}
