import { describe, expect, it } from 'vitest';
import { ClubStuffRole } from '#/proto/gen/club_stuff_role_pb';
import { MerchantType } from '#/proto/gen/peltra/merchant_pb';
import { MerchantStatus } from '#/proto/gen/peltra/person_pb';
import { TicketInfo_State } from '#/proto/gen/peltra/ticket_pb';
import { Collection, type StoredRecord } from '../records.ts';
import { days, hours } from '../world/time.ts';
import {
  applyForAccount,
  type BankBooks,
  findStatus,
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
function openBooks(...states: TicketInfo_State[]): BankBooks {
  const hold = (...records: StoredRecord[]) => new Collection(records, () => {});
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
    clubStaff: hold(
      { id: 'club-boss', role: ClubStuffRole.BOSS } as StoredRecord,
      { id: 'club-helper', role: ClubStuffRole.MANAGER } as StoredRecord,
    ),
    merchants: hold(),
    withdrawals: hold(),
    earlierIncomes: hold(),
  } as unknown as BankBooks;
}

function openAccount(books: BankBooks, outcome = 'pass') {
  sign(books, applyForAccount(books, application, start), outcome, start);
}

const statusOf = (books: BankBooks, now: number) => {
  const merchant = books.merchants.get('boss');
  return merchant && MerchantStatus[findStatus(merchant, now)];
};

describe('the money of a ticket', () => {
  it.each([
    ['comes at the check-in', USED, -hours(1), 1985],
    ['of somebody who stays away waits', RECEIVED, hours(23), 0],
    ['of somebody who stays away comes a day later', RECEIVED, days(1), 1985],
    ['waits while it is asked back', REFUNDING, days(9), 0],
    ['of somebody who left late comes in part', PARTIAL_REFUND, days(1), 990],
  ])('%s', (_, state, sinceStart, income) => {
    expect(readAccount(openBooks(state), 'club', start + sinceStart).income).toBe(income);
  });

  it.each([
    [0, { paid: 4010, fee: 40 }, [2, 0, 2]],
    [days(1), { paid: 6015, fee: 60 }, [2, 1, 1]],
  ])(
    'is told apart by who was there and whether it has come, %i ms later',
    (later, sums, counts) => {
      const books = openBooks(USED, USED, RECEIVED, REFUNDING);
      const [earnings] = listEarnings(books, 'club', start + later);
      expect(earnings).toMatchObject(sums);
      const { present, absent, pending } = earnings ?? {};
      expect([present, absent, pending].map((tickets) => tickets?.length)).toEqual(counts);
    },
  );
});

describe('a withdrawal', () => {
  it.each([
    ['19.85', undefined],
    ['19.86', 'BALANCE_TOO_LOW'],
    ['1e1', 'BAD_AMOUNT'],
    ['0x10', 'BAD_AMOUNT'],
    ['0.00', 'BAD_AMOUNT'],
    ['1.005', 'BAD_AMOUNT'],
    ['-1', 'BAD_AMOUNT'],
  ])('of %s is refused with %s', (amount, code) => {
    const books = openBooks(USED);
    openAccount(books);
    const attempt = () => withdraw(books, boss, amount, start);
    if (code) expect(attempt).toThrow(expect.objectContaining({ code }));
    else attempt();
    expect(readAccount(books, 'club', start).balance).toBe(code ? 1985 : 0);
  });

  it('needs an account, and the founder', () => {
    const books = openBooks(USED);
    const refused = (code: string) => expect.objectContaining({ code });
    expect(() => withdraw(books, boss, '1', start)).toThrow(refused('NO_MERCHANT'));
    openAccount(books, 'wait');
    expect(() => withdraw(books, boss, '1', start)).toThrow(refused('NO_MERCHANT'));
    const helper = { clubId: 'club', actorId: 'helper' };
    expect(() => withdraw(books, helper, '1', start + days(2))).toThrow(refused('NOT_CLUB_BOSS'));
  });
});

describe('an account', () => {
  it('waits for the signature and for the bank', () => {
    const books = openBooks();
    const code = applyForAccount(books, application, start);
    expect(statusOf(books, start + days(9))).toBe('WAITING_SIGN');
    sign(books, code, 'wait', start);
    expect(statusOf(books, start + hours(23))).toBe('WAITING_SIGN');
    expect(() => applyForAccount(books, application, start)).toThrow('正在审核');
    expect(statusOf(books, start + days(1))).toBe('NORMAL');
    expect(() => sign(books, code, 'pass', start)).toThrow('已经签过');
  });

  it('can be applied for anew after a lost answer or a refusal', () => {
    const books = openBooks();
    const lost = applyForAccount(books, application, start);
    const code = applyForAccount(books, application, start);
    expect(() => sign(books, lost, 'pass', start)).toThrow('失效');
    sign(books, code, 'refuse', start);
    expect(statusOf(books, start)).toBe('REGISTERED');
    openAccount(books);
    expect(statusOf(books, start)).toBe('NORMAL');
  });

  it('opens after new photos, when the bank has asked for them', () => {
    const books = openBooks();
    openAccount(books, 'photos');
    expect(statusOf(books, start)).toBe('UPLOAD_PIC');
    renewPhotos(books, 'boss', start);
    expect(statusOf(books, start)).toBe('WAITING_SIGN');
    expect(statusOf(books, start + hours(1))).toBe('NORMAL');
    expect(() => renewPhotos(books, 'boss', start + hours(1))).toThrow('不需要');
  });

  it.each([
    [{ bankNo: '62220212' }, '银行卡号不正确'],
    [{ idCardNo: '330106' }, '身份证号不正确'],
  ])('is refused with a reason for %j', (mistake, reason) => {
    const attempt = () => applyForAccount(openBooks(), { ...application, ...mistake }, start);
    expect(attempt).toThrow(`cause:${reason}`);
  });
});
