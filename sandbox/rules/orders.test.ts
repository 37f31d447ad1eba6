/*
 * Runs the order rules against small collections that hold one post, one campaign and one club
 * member, then checks the stored records and the news. Every test starts with a new `db`, which
 * the helpers below share, and people exist only as ids. Times are fixed numbers counted back from
 * `start`, so an action can fall exactly on a deadline or just before it. The campaign has two
 * places and three waiting places, so a few orders fill it, and many expectations depend on those
 * two numbers.
 */
import { beforeEach, describe, expect, it } from 'vitest';
import { CampaignJoinLimit, InsurancePlanCode } from '#/proto/gen/peltra/campaign_pb';
import { ClubMemberState } from '#/proto/gen/peltra/club_member_pb';
import { ParticipantSignInStatus, ParticipatedRecordKind } from '#/proto/gen/peltra/participant_pb';
import { TicketInfo_State } from '#/proto/gen/peltra/ticket_pb';
import { Collection, type StoredRecord } from '../records.ts';
import type { Campaign, Post } from '../world/campaigns.ts';
import { type ClubBlock, newMember } from '../world/clubs.ts';
import { meetingPoints } from '../world/meetingPoints.ts';
import {
  type Order,
  type OrderNews,
  OrderStatus,
  type Participation,
  type Ticket,
} from '../world/orders.ts';
import { days, hours } from '../world/time.ts';
import { countFreePlaces, findTickets, listPaidTickets } from './campaigns.ts';
import {
  answerRefund,
  applyPromisedRefund,
  buy,
  cancel,
  checkIn,
  enforceDeadlines,
  findRefundPercent,
  giveBackTicket,
  insure,
  moveStart,
  offerTicket,
  type Purchase,
  pay,
  quoteRefund,
  readNews,
  refundAllTickets,
  refundByPolicy,
  remindToSignIn,
  removeParticipant,
  requestRefund,
  takeTicket,
} from './orders.ts';

/**
 * An arbitrary fixed moment instead of the clock, so that each run sees the same deadlines.
 */
const start = days(100);
const now = start - days(10);
/** After the deadline for a free refund, before the one for joining. */
const late = start - hours(20);

const post: Post = {
  id: 'walk',
  clubId: 'club',
  title: '九溪烟树',
  content: '',
  pictures: [],
  tagIds: [],
  cityCode: '330100',
  place: meetingPoints.jiuxi,
  startsAt: start,
  endsAt: start + hours(4),
  createdAt: now - days(5),
  skinId: '',
  curatedIndex: 0,
  isCalledOff: false,
  questionnaireId: '',
  isQuestionnaireRequired: false,
};

/**
 * The deadlines lie in the order in which the tests cross them: 24 hours before the start for a
 * full refund, 12 hours for joining. In between, the only tier gives 30 percent, which is 1485 of
 * 4950.
 */
const walk: Campaign = {
  id: 'walk-1',
  postId: 'walk',
  groupName: '',
  price: 4950,
  places: 2,
  waitingPlaces: 3,
  opensAt: now - days(1),
  joinDeadline: start - hours(12),
  quitDeadline: start - hours(24),
  refundTiers: [{ hoursBefore: 24, refundPercent: 30 }],
  joinLimit: CampaignJoinLimit.ALL,
  ticketLimit: 0,
  insurancePlan: InsurancePlanCode.WITH_OUT,
  isInsuranceRequired: false,
};

const member = { ...newMember('club', 'ann'), state: ClubMemberState.JOINED };

/**
 * The second argument is a callback that does nothing. Calls without records must name their type,
 * since an empty list gives nothing to infer it from.
 */
const hold = <T extends StoredRecord>(records: T[] = []) => new Collection(records, () => {});

/**
 * `changes` reach only the stored campaign. Helpers that pass the constant `walk` to the campaign
 * rules, such as `whoGoes`, still use the unchanged values.
 */
function openDb(changes: Partial<Campaign> = {}) {
  return {
    posts: hold([post]),
    campaigns: hold([{ ...walk, ...changes }]),
    clubMembers: hold([member]),
    clubBlocks: hold<ClubBlock>(),
    orders: hold<Order>(),
    tickets: hold<Ticket>(),
    participations: hold<Participation>(),
    orderNews: hold<OrderNews>(),
  };
}

/**
 * The helpers read this variable when they are called, so a test may replace it with a database
 * for a changed campaign and go on using them.
 */
let db: ReturnType<typeof openDb>;
beforeEach(() => {
  db = openDb();
});

/**
 * `at` is the time of the call and no part of the purchase, so it is split off before the rest,
 * such as `isWaiting` or `payBy`, is passed on.
 */
const order = (
  buyerId: string,
  { count = 1, at = now, ...more }: Partial<Purchase> & { at?: number } = {},
) => buy(db, { campaignId: 'walk-1', buyerId, count, ...more }, at);

/**
 * Orders and pays at the same moment. A waiting order can come back already promoted if a place
 * was free.
 */
const orderAndPay = (buyerId: string, more: Partial<Purchase> & { at?: number } = {}) =>
  pay(db, order(buyerId, more).id, more.at ?? now);

/**
 * Returns the ticket as it is now. The rules store changed copies, so a test that wants to see a
 * later state must read the ticket again by its id. For an order of several tickets this is the
 * first one found.
 */
function ticketOf({ id }: Order): Ticket {
  const ticket = db.tickets.find(({ orderId }) => orderId === id);
  if (!ticket) throw new Error('This order has no ticket');
  return ticket;
}

/**
 * The reader is a person's id, or 'club' for the news of the club's staff.
 */
const readBy = (readerId: string) =>
  db.orderNews.filter((news) => news.readerId === readerId).map(({ title }) => title);

/**
 * Gives two strings, those with a place and those who wait. A holder appears once for each ticket,
 * so an order for two shows as 'cat cat'.
 */
const whoGoes = () => {
  const { taken, waiting } = findTickets(walk, db);
  return [taken, waiting].map((tickets) => tickets.map(({ holderId }) => holderId).join(' '));
};

/**
 * Compares the code alone, so the wording of the message can change without breaking a test.
 */
const refused = (code: string) => expect.objectContaining({ code });

describe('buying', () => {
  // Each row holds the name, the expected code, the changes to the campaign and to the purchase,
  // and the time. The times sit on the limits: one unit before opening is too early, while the
  // joining deadline itself is already too late. In the last row joining stays open until the
  // start, but the waiting list closes three hours before it.
  it.each<[string, string, Partial<Campaign>, Partial<Purchase>, number]>([
    ['nothing', 'COUNT_MISSING', {}, { count: 0 }, now],
    ['more than there is', 'NO_PLACES', {}, { count: 3 }, now],
    ['more places to wait than there are', 'NO_PLACES', {}, { count: 4, isWaiting: true }, now],
    ['more than one person may', 'TICKET_LIMIT', { ticketLimit: 1 }, { count: 2 }, now],
    ['as a stranger', 'MEMBERS_ONLY', { joinLimit: CampaignJoinLimit.CLUB_MEMBER }, {}, now],
    ['too early', 'NOT_OPEN', {}, {}, walk.opensAt - 1],
    ['too late', 'JOINING_CLOSED', {}, {}, walk.joinDeadline],
    ['when it has begun', 'CAMPAIGN_BEGUN', {}, {}, start],
    [
      'a place to wait when nobody moves up any more',
      'JOINING_CLOSED',
      { joinDeadline: start },
      { isWaiting: true },
      start - hours(3),
    ],
  ])('refuses %s', (_, code, campaign, purchase, at) => {
    db = openDb(campaign);
    expect(() => order('bob', { ...purchase, at })).toThrow(refused(code));
    // A refused purchase must leave nothing behind, or it would block places and the buyer's next
    // attempt.
    expect(db.orders.all()).toEqual([]);
  });

  it('makes one order from two taps, and accepts one payment for it', () => {
    const { id, price } = order('ann', { count: 2 });
    expect(price).toBe(9900);
    // The first order has taken both places, yet the expected answer is about the unpaid order,
    // because that check comes before the one for free places.
    expect(() => order('ann')).toThrow(refused('ORDER_UNPAID'));
    expect(listPaidTickets(walk, db)).toEqual([]);
    pay(db, id, now);
    expect(listPaidTickets(walk, db)).toHaveLength(2);
    expect(() => pay(db, id, now)).toThrow(refused('ORDER_SETTLED'));
  });

  it('needs no payment for a free campaign', () => {
    db = openDb({ price: 0 });
    expect(order('ann').status).toBe(OrderStatus.Paid);
    // The single title shows that a free order never gets the reminder to pay.
    expect(readBy('ann')).toEqual(['上车成功']);
  });

  it('holds unpaid places for half an hour', () => {
    const { id } = order('ann', { count: 2 });
    // The order expires at exactly `now + hours(0.5)`. One unit earlier both places are still
    // held; at that moment payment is refused and the places become free.
    enforceDeadlines(db, now + hours(0.5) - 1);
    expect(countFreePlaces(walk, db).free).toBe(0);
    expect(() => pay(db, id, now + hours(0.5))).toThrow(refused('ORDER_EXPIRED'));
    enforceDeadlines(db, now + hours(0.5));
    expect(countFreePlaces(walk, db).free).toBe(2);
    // The reminder to pay has been withdrawn, so only the notice of the cancellation is left.
    expect(readBy('ann')).toEqual(['超时未付款，报名已取消']);
  });

  it('takes no payment after the start, even if the half hour has not passed', () => {
    // `payBy` lies a quarter of an hour after the start, so here it is the start and not the time
    // to pay that ends the order.
    const { id } = order('ann', { payBy: start + hours(0.25) });
    expect(() => pay(db, id, start)).toThrow(refused('CAMPAIGN_BEGUN'));
    enforceDeadlines(db, start);
    expect(db.orders.get(id)?.status).toBe(OrderStatus.Cancelled);
  });
});

describe('the waiting list', () => {
  // Takes both places, one paid and one not, so that the waiting list can be tested with either
  // kind of order making room.
  const fill = () => [orderAndPay('ann'), order('bob')] as const;

  it.each<[string, (paid: Order, unpaid: Order) => void]>([
    [
      'leaves',
      (paid) =>
        requestRefund(db, { ticketId: ticketOf(paid).id, buyerId: 'ann', reason: '' }, now + 9),
    ],
    [
      'is sent away',
      () => removeParticipant(db, { campaignId: 'walk-1', personId: 'ann', reason: '' }, now + 9),
    ],
    ['cancels', (_, unpaid) => cancel(db, unpaid.id, 'bob', now + 9)],
    ['never pays', () => enforceDeadlines(db, now + hours(0.5))],
  ])('moves up in the order of payment when somebody %s', (_, makeRoom) => {
    const [paid, unpaid] = fill();
    // Orders first but pays last, at `now + 2`, while 'dan' pays at `now + 1`. This tells the
    // order of payment apart from the order of purchase.
    const first = order('cat', { isWaiting: true });
    orderAndPay('dan', { isWaiting: true, at: now + 1 });
    pay(db, first.id, now + 2);
    expect(whoGoes()).toEqual(['ann bob', 'dan cat']);
    makeRoom(paid, unpaid);
    // Who else still has a place depends on the row, so only the newcomer is checked here.
    expect(whoGoes()[0]).toContain('dan');
    expect(whoGoes()[1]).toBe('cat');
    expect(readBy('dan')).toEqual(['正在候补等位', '候补成功，已上车']);
    expect(readBy('club')).toContain('候补上车');
  });

  it('skips an order that needs more places than are free', () => {
    const [, unpaid] = fill();
    // These two orders need three waiting places, exactly as many as there are. One place becomes
    // free, which is too few for the order of two, so the later order of one gets it.
    orderAndPay('cat', { isWaiting: true, count: 2 });
    orderAndPay('dan', { isWaiting: true, at: now + 1 });
    cancel(db, unpaid.id, 'bob', now + 2);
    expect(whoGoes()).toEqual(['ann dan', 'cat cat']);
  });

  it('ends at the deadline, with refunds for orders that still wait', () => {
    fill();
    const waiting = orderAndPay('cat', { isWaiting: true });
    orderAndPay('dan', { isWaiting: true });
    // A late call must still handle the deadlines in their order.
    enforceDeadlines(db, start);
    // The unpaid order expires first and makes room for 'cat'. That order then waits no longer, so
    // the joining deadline, handled next, refunds only 'dan'.
    expect(whoGoes()).toEqual(['ann cat', '']);
    expect(ticketOf(waiting).paidBack).toBe(0);
    // `createdAt` is the deadline and not the time of the late call.
    expect(db.orderNews.filter(({ readerId }) => readerId === 'dan').at(-1)).toMatchObject({
      title: '候补没有成功',
      paidBack: 4950,
      createdAt: walk.joinDeadline,
    });
  });
});

describe('refunds', () => {
  // Listed with the later tier first, to show that the tier with the most hours is chosen whatever
  // the order of the list.
  const tiers = [
    { hoursBefore: 24, refundPercent: 20 },
    { hoursBefore: 48, refundPercent: 50 },
  ];
  // The columns are the name, the hours before the start at which the full refund ends, the tiers,
  // the hours left, and the expected percentage. Undefined means that the policy gives no answer.
  it.each<[string, number, typeof tiers, number, number | undefined]>([
    ['before the deadline', 48, tiers, 48.1, 100],
    ['from the deadline on', 48, tiers, 48, 50],
    ['just before the start, as the page has promised', 48, tiers, 1, 50],
    ['after the start', 48, tiers, 0, undefined],
    ['of a group that is free to leave until the start', 0, [], 0.1, 100],
    ['late, where the organiser decides', 48, [], 47, undefined],
  ])('%s', (_, quitBefore, refundTiers, hoursLeft, percent) => {
    const policy = { quitDeadline: start - hours(quitBefore), refundTiers };
    expect(findRefundPercent(policy, start, start - hours(hoursLeft))).toBe(percent);
  });

  it('pay exactly the quoted amount, and only once', () => {
    const { id } = ticketOf(orderAndPay('ann'));
    // Twenty hours are left, fewer than the 24 of the deadline, so the tier applies: 4950 * 30 /
    // 100 = 1485.
    expect(quoteRefund(db, id, 'ann', late)).toBe(1485);
    expect(() => refundByPolicy(db, id, 'bob', late)).toThrow(refused('TICKET_NOT_FOUND'));
    expect(refundByPolicy(db, id, 'ann', late)).toBe(1485);
    expect(db.tickets.get(id)).toMatchObject({
      state: TicketInfo_State.PARTIAL_REFUND,
      paidBack: 1485,
    });
    // A partial refund gives up the whole ticket, so the rest of the price can't be claimed later.
    expect(() => refundByPolicy(db, id, 'ann', late)).toThrow(refused('TICKET_SPENT'));
  });

  it('keep the deadline that the buyer was promised when the campaign is moved to an earlier time', () => {
    const { id } = ticketOf(orderAndPay('ann'));
    // Must run with the old campaign, before the new times are stored, because it copies the old
    // deadline onto the tickets that are held.
    moveStart(db, walk, now);
    expect(readBy('ann')).toContain('活动时间有变化');
    // The first buyer was promised a full refund until 24 hours before the old start. That is six
    // hours after the new start, so the promise now holds until the campaign begins.
    const startsAt = start - hours(30);
    db.posts.put({ ...post, startsAt });
    db.campaigns.put({ ...walk, quitDeadline: startsAt - hours(24), joinDeadline: startsAt });
    const later = ticketOf(orderAndPay('bob'));
    const quote = (hoursLeft: number) =>
      [id, later.id].map((ticketId, index) =>
        quoteRefund(db, ticketId, ['ann', 'bob'][index] ?? '', startsAt - hours(hoursLeft)),
      );
    // With 25 hours left both get the full price. With one hour left the second buyer, who bought
    // after the move, gets only the 30 percent of the tier.
    expect([quote(25), quote(1)]).toEqual([
      [4950, 4950],
      [4950, 1485],
    ]);
  });

  it('are full until the deadline of the policy, also after a move by half an hour', () => {
    const { id } = ticketOf(orderAndPay('ann'));
    // The promise ends 11.5 hours before the start. Rounded down to 11 hours, it moves the
    // deadline later, and the tier of 24 hours is cut to 11 to match.
    const ticket = { ...db.tickets.get(id), promisedUntil: start - hours(11.5) } as Ticket;
    const refundTiers = [{ hoursBefore: 24, refundPercent: 50 }];
    const moved = { ...walk, quitDeadline: start - hours(24), refundTiers };
    expect(applyPromisedRefund(moved, ticket, start)).toMatchObject({
      quitDeadline: start - hours(11),
      refundTiers: [{ hoursBefore: 11, refundPercent: 50 }],
    });
  });

  // Leaves an open request behind. The returned ticket was read before the request, so its state
  // is out of date, and the tests use only its ids.
  function askLate() {
    const ticket = ticketOf(orderAndPay('ann'));
    requestRefund(db, { ticketId: ticket.id, buyerId: 'ann', reason: '要加班' }, late);
    const request = db.orderNews.find(({ kind }) => kind === ParticipatedRecordKind.C_APPLY_REFUND);
    expect(request).toMatchObject({ readerId: 'club', price: 4950, reason: '要加班' });
    return { ticket, requestId: request?.id ?? '' };
  }

  it('wait for the organiser after the deadline, and block all else for the ticket', () => {
    const { ticket, requestId } = askLate();
    const [ticketId, participationId] = [ticket.id, ticket.participationId];
    // All three go through the same check of the ticket's state, which rejects a ticket with an
    // open request.
    for (const act of [
      () => refundByPolicy(db, ticketId, 'ann', late),
      () => offerTicket(db, ticketId, 'ann', late),
      () => checkIn(db, { participationId, personId: 'ann' }, late),
    ]) {
      expect(act).toThrow(refused('TICKET_SPENT'));
    }
    answerRefund(db, { requestId, isAgreed: true, reason: '' }, late);
    // The organiser's consent pays the full 4950, not the 1485 that the policy would give at this
    // time.
    expect(db.tickets.get(ticketId)).toMatchObject({ paidBack: 4950 });
    expect(db.orders.get(ticket.orderId)?.status).toBe(OrderStatus.Closed);
    const again = { requestId, isAgreed: true, reason: '' };
    // An answer changes the kind of the news that held the request, so the same id can't be
    // answered twice.
    expect(() => answerRefund(db, again, late)).toThrow(refused('REQUEST_ANSWERED'));
  });

  it('can be refused with a reason, which makes the ticket valid again', () => {
    const { ticket, requestId } = askLate();
    // A reason of nothing but spaces counts as missing. The failed attempt must leave the request
    // open for the next one.
    const refusal = { requestId, isAgreed: false, reason: ' ' };
    expect(() => answerRefund(db, refusal, late)).toThrow(refused('REASON_MISSING'));
    answerRefund(db, { ...refusal, reason: '车已经订了' }, late);
    expect(db.orderNews.all().at(-1)).toMatchObject({ readerId: 'ann', reason: '车已经订了' });
    checkIn(db, { participationId: ticket.participationId, personId: 'ann' }, start);
  });

  it('are full for everybody when the campaign is called off', () => {
    askLate();
    // Still unpaid at `late`, because nothing has enforced its deadline. It is cancelled with
    // nothing to pay back, while the waiting order gets 2 * 4950 = 9900.
    order('bob');
    orderAndPay('cat', { isWaiting: true, count: 2 });
    refundAllTickets(db, 'walk', late);
    expect(whoGoes()).toEqual(['', '']);
    const paidBack = (id: string) =>
      db.orderNews.filter(({ readerId }) => readerId === id).at(-1)?.paidBack;
    expect(['ann', 'bob', 'cat'].map(paidBack)).toEqual([4950, 0, 9900]);
    // The open request has to vanish from the staff's news too, or they could answer it after the
    // refund.
    expect(db.orderNews.find(({ title }) => title === '申请退款')).toBeUndefined();
  });
});

describe('passing a ticket on', () => {
  it('changes the participant, and back again', () => {
    const { id } = ticketOf(orderAndPay('ann'));
    const code = offerTicket(db, id, 'ann', now);
    // Asking again gives the same code, so one that was already sent to a friend stays valid.
    expect(offerTicket(db, id, 'ann', now)).toBe(code);
    expect(whoGoes()[0]).toBe('ann');
    expect(() => takeTicket(db, '', 'bob', now)).toThrow(refused('TICKET_TAKEN'));
    expect(() => takeTicket(db, code, 'ann', now)).toThrow(refused('OWN_TICKET'));

    const taken = takeTicket(db, code, 'bob', now);
    expect(whoGoes()[0]).toBe('bob');
    expect(db.participations.get(taken.participationId)?.personId).toBe('bob');
    expect(() => takeTicket(db, code, 'cat', now)).toThrow(refused('TICKET_TAKEN'));
    // The buyer no longer holds the ticket, so it isn't found. The friend holds it but didn't pay
    // for it, which gives a different refusal.
    expect(() => quoteRefund(db, id, 'ann', now)).toThrow(refused('TICKET_NOT_FOUND'));
    expect(() => quoteRefund(db, id, 'bob', now)).toThrow(refused('GIFT_TICKET'));

    // The ticket keeps its id through both changes of holder. Only the holder and the
    // participation change.
    giveBackTicket(db, id, 'bob', now);
    expect(whoGoes()[0]).toBe('ann');
    expect(quoteRefund(db, id, 'ann', now)).toBe(4950);
  });

  it('ends when the buyer returns or uses the ticket first', () => {
    const used = ticketOf(orderAndPay('ann'));
    const left = ticketOf(orderAndPay('bob'));
    // Both offers are open when the tickets are used and returned, and each of these must clear
    // the code.
    const codes = [offerTicket(db, used.id, 'ann', now), offerTicket(db, left.id, 'bob', now)];
    checkIn(db, { participationId: used.participationId, personId: 'ann' }, now);
    refundByPolicy(db, left.id, 'bob', now);
    for (const code of codes) {
      expect(() => takeTicket(db, code, 'cat', now)).toThrow(refused('TICKET_TAKEN'));
    }
  });

  it('refunds the buyer, not the friend, when the organiser removes the friend', () => {
    const { id } = ticketOf(orderAndPay('ann'));
    takeTicket(db, offerTicket(db, id, 'ann', now), 'bob', now);
    removeParticipant(db, { campaignId: 'walk-1', personId: 'bob', reason: '' }, now);
    const last = (id: string) => db.orderNews.filter((one) => one.readerId === id).at(-1);
    // Both are told, but only the buyer's news shows money.
    expect([last('ann')?.paidBack, last('bob')?.paidBack]).toEqual([4950, 0]);
  });
});

it('reminds of tickets that are not checked in, and refuses to remove participants who are', () => {
  const target = { campaignId: 'walk-1', personId: 'ann' };
  const remind = () => remindToSignIn(db, target, start);
  expect(remind).toThrow(refused('PARTICIPANT_NOT_FOUND'));
  const unpaid = order('ann');
  // An unpaid ticket makes its holder a participant, but there is nothing to check in yet.
  expect(remind).toThrow(refused('NOTHING_TO_SIGN'));
  pay(db, unpaid.id, now);
  remind();
  const { participationId } = ticketOf(unpaid);
  const { REMINDED } = ParticipantSignInStatus;
  expect(db.participations.get(participationId)?.signIn).toBe(REMINDED);
  expect(readBy('ann').at(-1)).toBe('主理人提醒你验票');

  checkIn(db, { participationId, personId: 'ann' }, start);
  expect(remind).toThrow(refused('NOTHING_TO_SIGN'));
  const remove = () => removeParticipant(db, { ...target, reason: '' }, start);
  // The used ticket still counts as held, so the refusal says that it was used and not that the
  // participant is missing.
  expect(remove).toThrow(refused('TICKET_USED'));
});

it('insures only participants with a certain place, until the start', () => {
  db = openDb({ insurancePlan: InsurancePlanCode.LOW_202304 });
  const insureTicket = ({ participationId }: Ticket, personId: string, at = now) =>
    insure(db, { participationId, personId, policyNo: `of ${personId}` }, at);
  // The first two orders take both places, which leaves the third on the waiting list. The three
  // tickets stand for a certain place, an unpaid one and a waiting one.
  const going = ticketOf(orderAndPay('ann'));
  const unpaid = ticketOf(order('bob'));
  const waiting = ticketOf(orderAndPay('cat', { isWaiting: true }));

  expect(() => insureTicket(going, 'bob')).toThrow(refused('TICKET_NOT_FOUND'));
  expect(() => insureTicket(unpaid, 'bob')).toThrow(refused('ORDER_UNPAID'));
  expect(() => insureTicket(waiting, 'cat')).toThrow(refused('STILL_WAITING'));
  expect(() => insureTicket(going, 'ann', start)).toThrow(refused('CAMPAIGN_BEGUN'));
  insureTicket(going, 'ann');
  expect(db.participations.get(going.participationId)?.policyNo).toBe('of ann');

  const friends = takeTicket(db, offerTicket(db, going.id, 'ann', now), 'dan', now);
  // The policy belongs to the participation of the person it was made out for, so a friend who
  // takes the ticket starts without one.
  expect(db.participations.get(friends.participationId)?.policyNo).toBe('');
});

it('notifies both sides, and marks the news as read for one side only', () => {
  const unpaid = order('ann');
  // An unpaid order is news for the buyer only. The club hears of it after the payment, which also
  // removes the reminder.
  expect([readBy('ann'), readBy('club')]).toEqual([['报名还没有付款'], []]);
  pay(db, unpaid.id, now);
  expect([readBy('ann'), readBy('club')]).toEqual([['上车成功'], ['报名成功']]);
  readNews(db, 'ann', now);
  const { id } = ticketOf(unpaid);
  requestRefund(db, { ticketId: id, buyerId: 'ann', reason: '' }, now + 1);
  expect([readBy('ann'), readBy('club')]).toEqual([
    ['上车成功', '已下车'],
    ['报名成功', '下车了'],
  ]);
  const unread = db.orderNews.filter(({ isRead }) => !isRead).map(({ title }) => title);
  // Reading as the buyer marks only what was there at that time: the club's first notice stays
  // unread, and so do both notices about leaving.
  expect(unread).toEqual(['报名成功', '已下车', '下车了']);
});
