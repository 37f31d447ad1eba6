/*
 * Tests when the price of a ticket becomes income, what can be withdrawn, and how an account gets
 * from application to approval. `openDb` builds one campaign with a paid ticket for each given
 * state, and the rules get the time as an argument. `openAccount` applies and signs in one step,
 * which a withdrawal needs to succeed. Expected sums are in fen, while `withdraw` takes yuan as
 * text.
 */
import { describe, expect, it } from 'vitest';
import { ClubStuffRole } from '#/proto/gen/club_stuff_role_pb';
import { MerchantType } from '#/proto/gen/peltra/merchant_pb';
import { MerchantStatus } from '#/proto/gen/peltra/person_pb';
import { TicketInfo_State } from '#/proto/gen/peltra/ticket_pb';
import { Collection, type StoredRecord } from '../records.ts';
import { days, hours } from '../world/time.ts';
import {
  applyForAccount,
  type BankDb,
  findStatus,
  hasOpenSums,
  listEarnings,
  readAccount,
  renewPhotos,
  sign,
  withdraw,
} from './merchants.ts';

const start = days(100);
const boss = { clubId: 'club', actorId: 'boss' };
const application = {
  personId: 'boss',
  type: MerchantType.INDIVIDUAL,
  bankNo: '6222021234567890',
  idCardNo: '33010619900101123X',
};

const { USED, RECEIVED, REFUNDING, PARTIAL_REFUND } = TicketInfo_State;

/** A campaign with one paid ticket in each of the states, at 20.05 yuan. */
function openDb(...states: TicketInfo_State[]): BankDb {
  const hold = (...records: StoredRecord[]) => new Collection(records, () => {});
  // The records hold little more than the fields that the rules read. `paidAt` must not be 0,
  // because `listEarnings` would skip the order as unpaid. With no club stored, `roleOf` relies on
  // the staff records.
  return {
    posts: hold({ id: 'walk', clubId: 'club', startsAt: start } as StoredRecord),
    campaigns: hold({ id: 'walk-1', postId: 'walk' } as StoredRecord),
    orders: hold({ id: 'order', paidAt: 1, isWaiting: false } as StoredRecord),
    tickets: hold(
      ...states.map((state, index) => ({
        id: String(index),
        campaignId: 'walk-1',
        orderId: 'order',
        price: 2005,
        paidBack: state === PARTIAL_REFUND ? 1005 : 0,
        state,
      })),
    ),
    clubs: hold(),
    clubStaff: hold(
      { id: 'club-boss', role: ClubStuffRole.BOSS } as StoredRecord,
      { id: 'club-helper', role: ClubStuffRole.MANAGER } as StoredRecord,
    ),
    merchants: hold(),
    withdrawals: hold(),
    earlierIncomes: hold(),
  } as unknown as BankDb;
}

function openAccount(db: BankDb, outcome = 'pass') {
  sign(db, applyForAccount(db, application, start), outcome, start);
}

/**
 * Gives the name of the status, so that a failed test is readable.
 */
const statusOf = (db: BankDb, now: number) => {
  const merchant = db.merchants.get('boss');
  return merchant && MerchantStatus[findStatus(merchant, now)];
};

describe('the money of a ticket', () => {
  // The fee is 1 percent, rounded per ticket: 2005 fen cost 20, which leaves 1985. After the
  // partial refund 2005 - 1005 = 1000 remain, minus a fee of 10. The payout is due at exactly one
  // day, not only after it.
  it.each([
    ['comes at the check-in', USED, -hours(1), 1985],
    ['is pending without a check-in', RECEIVED, hours(23), 0],
    ['comes a day after the start without a check-in', RECEIVED, days(1), 1985],
    ['is pending during a refund request', REFUNDING, days(9), 0],
    ['comes in part after a partial refund', PARTIAL_REFUND, days(1), 990],
  ])('%s', (_, state, sinceStart, income) => {
    expect(readAccount(openDb(state), 'club', start + sinceStart).income).toBe(income);
  });

  it('is open until it is withdrawn or refunded', () => {
    const db = openDb(USED);
    // The balance is 0 here, so the pending ticket alone keeps the sums open.
    expect(hasOpenSums(openDb(REFUNDING), 'club', start + days(9))).toBe(true);
    expect(hasOpenSums(db, 'club', start)).toBe(true);
    openAccount(db);
    withdraw(db, boss, '19.85', start);
    expect(hasOpenSums(db, 'club', start)).toBe(false);
  });

  // At the start only the two checked-in tickets are paid: 2 × 2005 = 4010. A day later the ticket
  // without a check-in joins them, while the refund request stays pending.
  it.each([
    [0, { paid: 4010, fee: 40 }, [2, 0, 2]],
    [days(1), { paid: 6015, fee: 60 }, [2, 1, 1]],
  ])('is listed by check-in and payout, %i ms after the start', (later, sums, counts) => {
    const db = openDb(USED, USED, RECEIVED, REFUNDING);
    const [earnings] = listEarnings(db, 'club', start + later);
    expect(earnings).toMatchObject(sums);
    const { present, absent, pending } = earnings ?? {};
    expect([present, absent, pending].map((tickets) => tickets?.length)).toEqual(counts);
  });
});

describe('a withdrawal', () => {
  // 19.86 is one fen more than the balance. `Number` would accept 1e1 and 0x10, but the parser
  // takes plain digits with at most two decimals. 0.00 can be parsed, but a sum of zero is
  // refused.
  it.each([
    ['19.85', undefined],
    ['19.86', 'BALANCE_TOO_LOW'],
    ['1e1', 'BAD_AMOUNT'],
    ['0x10', 'BAD_AMOUNT'],
    ['0.00', 'BAD_AMOUNT'],
    ['1.005', 'BAD_AMOUNT'],
    ['-1', 'BAD_AMOUNT'],
  ])('of %s is refused with %s', (amount, code) => {
    const db = openDb(USED);
    openAccount(db);
    const attempt = () => withdraw(db, boss, amount, start);
    if (code) expect(attempt).toThrow(expect.objectContaining({ code }));
    else attempt();
    // A refused attempt must leave the balance as it was.
    expect(readAccount(db, 'club', start).balance).toBe(code ? 1985 : 0);
  });

  it('needs an account, and the founder', () => {
    const db = openDb(USED);
    const refused = (code: string) => expect.objectContaining({ code });
    expect(() => withdraw(db, boss, '1', start)).toThrow(refused('NO_MERCHANT'));
    openAccount(db, 'wait');
    // The account is signed, but its review takes a day, so it doesn't count yet.
    expect(() => withdraw(db, boss, '1', start)).toThrow(refused('NO_MERCHANT'));
    const helper = { clubId: 'club', actorId: 'helper' };
    // The role is checked before the account, so a manager gets this error even without an
    // account.
    expect(() => withdraw(db, helper, '1', start + days(2))).toThrow(refused('NOT_CLUB_BOSS'));
  });
});

describe('an account', () => {
  it('waits for the signature and for the bank', () => {
    const db = openDb();
    const code = applyForAccount(db, application, start);
    // Without a signature the status doesn't change, however much time passes.
    expect(statusOf(db, start + days(9))).toBe('WAITING_SIGN');
    sign(db, code, 'wait', start);
    expect(statusOf(db, start + hours(23))).toBe('WAITING_SIGN');
    // Once signed, a new application is refused until the review is over.
    expect(() => applyForAccount(db, application, start)).toThrow('正在审核');
    // The review ends at exactly one day. The stored status was `NORMAL` all along and only shows
    // now.
    expect(statusOf(db, start + days(1))).toBe('NORMAL');
    // Signing clears the code, so it can't be found a second time.
    expect(() => sign(db, code, 'pass', start)).toThrow('已经签过');
  });

  it('can be applied for again after a lost answer or a refusal', () => {
    const db = openDb();
    const lost = applyForAccount(db, application, start);
    const code = applyForAccount(db, application, start);
    // The second application replaced the record of the person, and the first code went with it.
    expect(() => sign(db, lost, 'pass', start)).toThrow('失效');
    sign(db, code, 'refuse', start);
    expect(statusOf(db, start)).toBe('REGISTERED');
    openAccount(db);
    expect(statusOf(db, start)).toBe('NORMAL');
  });

  it('opens after new photos, when the bank has asked for them', () => {
    const db = openDb();
    openAccount(db, 'photos');
    expect(statusOf(db, start)).toBe('UPLOAD_PIC');
    renewPhotos(db, 'boss', start);
    expect(statusOf(db, start)).toBe('WAITING_SIGN');
    // The review of new photos takes a minute, so an hour is more than enough.
    expect(statusOf(db, start + hours(1))).toBe('NORMAL');
    expect(() => renewPhotos(db, 'boss', start + hours(1))).toThrow('不需要');
  });

  it.each([
    [{ bankNo: '62220212' }, '银行卡号不正确'],
    [{ idCardNo: '330106' }, '身份证号不正确'],
  ])('is refused with a reason for %j', (mistake, reason) => {
    const attempt = () => applyForAccount(openDb(), { ...application, ...mistake }, start);
    // The reason has to follow directly after "cause:".
    expect(attempt).toThrow(`cause:${reason}`);
  });
});
