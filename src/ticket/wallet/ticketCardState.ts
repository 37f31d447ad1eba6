/*
 * Derives all that a ticket card shows from the ticket, its order, the insured name and the
 * present time. A refunded ticket returns at once with a fixed card. Otherwise a set of flags is
 * computed first, and small inner functions combine them into stamp, pending note, insurance and
 * menu. Nothing is stored or fetched, so the same input gives the same card.
 */
import { type Timestamp, timestampMs } from '@bufbuild/protobuf/wkt';
import { Bundle_State, type TicketFeed, TicketInfo_State } from '#/proto/gen/peltra/ticket_pb';
import type { TicketStampName } from './TicketStamp';

export type TicketMenuItem =
  | 'viewPolicy'
  | 'contactOrganiser'
  | 'quit'
  | 'quitWaiting'
  | 'cancelOrder'
  | 'giveBack'
  | 'fillQuestionnaire';

export interface TicketCardState {
  stamp: TicketStampName;
  /** The next step. */
  mainAction: 'checkIn' | 'pay' | undefined;
  /** Why a valid ticket has no next step. */
  pending: 'place' | 'refund' | undefined;
  canPassOn: boolean;
  /**
   * Undefined hides the insurance line altogether, while 'uninsured' shows it with a text.
   */
  insurance: 'insured' | 'claimable' | 'uninsured' | undefined;
  menu: TicketMenuItem[];
}

const dayMs = 86_400_000;
/**
 * After a partial refund the remaining tickets of the order are still valid, so it counts as paid.
 */
const paidStates = [Bundle_State.PAY_SUCCESS, Bundle_State.PARTIAL_REFUND];
const refundedStates = [TicketInfo_State.REFUND, TicketInfo_State.PARTIAL_REFUND];

/** Nothing is left to do with a refunded ticket. */
const refundedCard: TicketCardState = {
  stamp: 'refunded',
  mainAction: undefined,
  pending: undefined,
  canPassOn: false,
  insurance: undefined,
  menu: [],
};

/** `insuredName` is empty until it is loaded, after the ticket. */
export function computeTicketCardState(
  { ticket, bundle: response }: TicketFeed,
  insuredName: string,
  now: Date,
): TicketCardState {
  // Has to come before the flags: a fully refunded order isn't among the paid states, so its
  // tickets would otherwise be stamped as waiting for payment.
  if (ticket && refundedStates.includes(ticket.state)) return refundedCard;
  const { bundle } = response ?? {};
  const { campaign } = bundle?.campaign ?? {};
  // A missing time counts as 0, the start of 1970, and is therefore past.
  const isPast = (time: Timestamp | undefined, after = 0) =>
    (time ? timestampMs(time) : 0) + after < now.getTime();

  const isOwn = ticket?.buyerId === ticket?.receiverId;
  const isPaid = paidStates.includes(bundle?.state ?? Bundle_State.UNSPECIFIED);
  const isWaiting = bundle?.isOverbook ?? false;
  const hasBegun = campaign?.finish ?? false;
  const isRefunding = ticket?.state === TicketInfo_State.REFUNDING;
  // With a day of grace, an end 25 hours ago has expired and one 2 hours ago hasn't. A running
  // refund request stops the expiry, so that its note stays on the card.
  const isExpired = isPast(campaign?.endTime, dayMs) && !isRefunding;
  const isUsed = ticket?.state === TicketInfo_State.USED || isExpired;
  const hasInsurance = campaign?.hasInsurance ?? false;
  const policyNo = ticket?.participant?.insuranceInfo?.policyNo ?? '';
  // Tickets of the order that are neither received nor refunded. An order of 2 with 1 received and
  // 1 refunded has 0 left.
  const unassigned = bundle ? bundle.count - bundle.received - bundle.refund : 0;
  const isFree = !isUsed && !isRefunding;
  const isOnBoard = isPaid && isFree && !isWaiting;

  // The order of the checks decides. A waiting ticket that is also unpaid gets the stamp
  // 'waiting', although its button is still 'pay'.
  function chooseStamp(): TicketStampName {
    if (isWaiting) return 'waiting';
    if (!isPaid) return 'wait-pay';
    if (isUsed) return 'used';
    if (hasBegun && isPast(campaign?.endTime)) return 'ended';
    return hasBegun ? 'staring' : 'wait-start';
  }

  // A policy or a name wins over the timing, so an insured ticket stays 'insured' after the start
  // and after its use.
  function findInsurance(): TicketCardState['insurance'] {
    if (!isPaid) return undefined;
    if (!hasInsurance) return 'uninsured';
    if (policyNo || insuredName) return 'insured';
    // Insurance can be claimed only with a confirmed place, and only before the start.
    return isOnBoard && !hasBegun ? 'claimable' : 'uninsured';
  }

  function listMenu(): TicketMenuItem[] {
    // An expired ticket has a menu only once the insured name is known. A used one that hasn't
    // expired needs insurance or tickets left in the order: without either, the menu is empty.
    const isOffered = isExpired
      ? insuredName !== ''
      : unassigned !== 0 || (ticket?.id && (!isUsed || hasInsurance));
    if (!isOffered) return [];

    const menu: TicketMenuItem[] = [];
    if (policyNo) menu.push('viewPolicy');
    // An unpaid order can be cancelled but not quit, so the two entries exclude each other.
    if (!isPaid) menu.push('cancelOrder');
    else if (isOwn && !isExpired && (unassigned > 0 || !isUsed)) {
      menu.push('contactOrganiser');
      if (!isRefunding) menu.push(isWaiting ? 'quitWaiting' : 'quit');
    }
    // A ticket from someone else can be given back, but not while a refund is running or after its
    // use.
    if (!isOwn && isFree) menu.push('giveBack');
    if (ticket?.campaign?.questionnaireId) menu.push('fillQuestionnaire');
    return menu;
  }

  // A refund request goes before the waiting list, as the card has room for one note.
  function findPending(): TicketCardState['pending'] {
    if (isRefunding) return 'refund';
    return isWaiting && isPaid && !isUsed ? 'place' : undefined;
  }

  return {
    stamp: chooseStamp(),
    mainAction: isPaid ? (isOnBoard ? 'checkIn' : undefined) : 'pay',
    pending: findPending(),
    canPassOn: isOwn && isOnBoard && !hasBegun,
    insurance: findInsurance(),
    menu: listMenu(),
  };
}
