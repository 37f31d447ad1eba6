import { randomBytes } from 'node:crypto';
import { ClubStuffRole } from '#/proto/gen/club_stuff_role_pb';
import { MerchantType } from '#/proto/gen/peltra/merchant_pb';
import { MerchantStatus } from '#/proto/gen/peltra/person_pb';
import { TicketInfo_State } from '#/proto/gen/peltra/ticket_pb';
import { ApiError } from '../call.ts';
import type { Database, ReadonlyDatabase } from '../records.ts';
import type { Campaign, Post } from '../world/campaigns.ts';
import type { ClubWorld } from '../world/clubs.ts';
import {
  blurredPhotos,
  type Merchant,
  type MerchantWorld,
  unlikePapers,
  type Withdrawal,
} from '../world/merchants.ts';
import type { Ticket } from '../world/orders.ts';
import { days, hours } from '../world/time.ts';
import type { CampaignDb } from './campaigns.ts';
import { type Actor, checkManages, roleOf } from './clubs.ts';

/*
 * The bank: payment accounts, income and withdrawals. An account belongs to a person, the money to a club. All amounts
 * are whole fen.
 */

export type BankDb = CampaignDb & ReadonlyDatabase<ClubWorld & MerchantWorld>;

/** Write access, for the rules in this file only. */
const writable = (db: BankDb) => db as BankDb & Database<MerchantWorld>;

/** Tickets that nobody has checked in are paid out this long after the start. */
export const payoutDelay = days(1);
const feePercent = 1;

export interface Application {
  personId: string;
  type: MerchantType;
  bankNo: string;
  idCardNo: string;
}

/** Returns the code of the contract. People who haven't signed yet, or were refused, may apply again. */
export function applyForAccount(
  db: BankDb,
  { personId, type, bankNo, idCardNo }: Application,
  now: number,
): string {
  const known = db.merchants.get(personId);
  if (known && !known.signCode) {
    const status = findStatus(known, now);
    if (status === MerchantStatus.NORMAL) throw refuse('ALREADY_MERCHANT', '你已经开通收款了');
    if (status === MerchantStatus.WAITING_SIGN) {
      throw refuse('IN_REVIEW', '资料正在审核，请耐心等待');
    }
  }
  checkPapers(type, bankNo, idCardNo);
  const merchant = writable(db).merchants.put({
    id: personId,
    type,
    bankNo: bankNo.replace(/^(\d{4})\d+(\d{4})$/, '$1****$2'),
    signCode: randomBytes(12).toString('base64url'),
    status: MerchantStatus.WAITING_SIGN,
    failReason: '',
    reviewedAt: 0,
  });
  return merchant.signCode;
}

/** The bank refuses wrong numbers at once. The reason follows after "cause:". */
function checkPapers(type: MerchantType, bankNo: string, idCardNo: string): void {
  const isPersonal = type === MerchantType.INDIVIDUAL;
  if (!/^\d{17}[\dXx]$/.test(idCardNo)) {
    throw invalid('BAD_IDENTITY', '开户失败 cause:身份证号不正确，请核对后重新提交');
  }
  if (!(isPersonal ? /^\d{16,19}$/ : /^\d{8,30}$/).test(bankNo)) {
    throw invalid('BAD_BANK_NO', '开户失败 cause:银行卡号不正确，请核对后重新提交');
  }
}

export function findContract({ merchants }: BankDb, code: string): Merchant {
  const merchant = merchants.find(({ signCode }) => signCode !== '' && signCode === code);
  if (!merchant) throw notFound('CONTRACT_SETTLED', '这份协议已经签过，或者已经失效');
  return merchant;
}

const { NORMAL, REGISTERED, UPLOAD_PIC, WAITING_SIGN } = MerchantStatus;

/** The results that people can choose from when they sign in the sandbox. */
const reviews = {
  pass: { status: NORMAL, failReason: '', takes: 0 },
  wait: { status: NORMAL, failReason: '', takes: days(1) },
  photos: { status: UPLOAD_PIC, failReason: blurredPhotos, takes: 0 },
  refuse: { status: REGISTERED, failReason: unlikePapers, takes: 0 },
};

export function sign(db: BankDb, code: string, outcome: string, now: number): void {
  const merchant = findContract(db, code);
  const { takes, ...answer } = reviews[outcome as keyof typeof reviews] ?? reviews.pass;
  writable(db).merchants.put({ ...merchant, ...answer, signCode: '', reviewedAt: now + takes });
}

/** The bank accepts all new photos after a minute. */
export function renewPhotos(db: BankDb, personId: string, now: number): void {
  const merchant = db.merchants.get(personId);
  if (!merchant || findStatus(merchant, now) !== UPLOAD_PIC) {
    throw refuse('NO_PHOTOS_NEEDED', '现在不需要重新上传照片');
  }
  const answer = { status: NORMAL, failReason: '', reviewedAt: now + hours(1 / 60) };
  writable(db).merchants.put({ ...merchant, ...answer });
}

export const findStatus = ({ signCode, status, reviewedAt }: Merchant, now: number) =>
  signCode || now < reviewedAt ? WAITING_SIGN : status;

/** Only merchants can withdraw money. */
export function isMerchant({ merchants }: BankDb, personId: string, now: number): boolean {
  const merchant = merchants.get(personId);
  return merchant !== undefined && findStatus(merchant, now) === NORMAL;
}

export interface Earnings {
  campaign: Campaign;
  post: Post;
  /** Tickets that were checked in, that are paid out without a check-in, and that aren't paid out yet. */
  present: Ticket[];
  absent: Ticket[];
  pending: Ticket[];
  /** Paid out so far, and the platform's fee for it. */
  paid: number;
  fee: number;
}

/** After a partial refund, the rest is the organiser's. */
export const findPaid = ({ price, paidBack }: Ticket): number => price - paidBack;

/** One entry for each campaign of the club that has sold tickets. */
export function listEarnings(db: BankDb, clubId: string, now: number): Earnings[] {
  const earnings = new Map<string, Earnings>();
  for (const campaign of db.campaigns.all()) {
    const post = db.posts.get(campaign.postId);
    if (post?.clubId !== clubId) continue;
    earnings.set(campaign.id, startEarnings(campaign, post));
  }
  for (const ticket of db.tickets.all()) {
    const found = earnings.get(ticket.campaignId);
    const order = db.orders.get(ticket.orderId);
    if (!found || !order?.paidAt || order.isWaiting || findPaid(ticket) === 0) continue;
    const group = findPayers(ticket, found.post, now);
    found[group].push(ticket);
    if (group === 'pending') continue;
    found.paid += findPaid(ticket);
    found.fee += Math.round((findPaid(ticket) * feePercent) / 100);
  }
  return [...earnings.values()].filter((one) => countTickets(one) > 0);
}

export const startEarnings = (campaign: Campaign, post: Post): Earnings => ({
  campaign,
  post,
  present: [],
  absent: [],
  pending: [],
  paid: 0,
  fee: 0,
});

export const countTickets = ({ present, absent, pending }: Earnings): number =>
  present.length + absent.length + pending.length;

/** A ticket is paid out at the check-in, or a day after the start. An open refund request delays this. */
function findPayers({ state }: Ticket, { startsAt }: Post, now: number) {
  if (state === TicketInfo_State.USED) return 'present';
  const isDue = now >= startsAt + payoutDelay;
  return isDue && state !== TicketInfo_State.REFUNDING ? 'absent' : 'pending';
}

export const sumIncome = (earnings: readonly Earnings[]): number =>
  earnings.reduce((sum, { paid, fee }) => sum + paid - fee, 0);

export function readAccount(db: BankDb, clubId: string, now: number) {
  const earlier = db.earlierIncomes.get(clubId)?.amount ?? 0;
  const income = earlier + sumIncome(listEarnings(db, clubId, now));
  const withdrawn = listWithdrawals(db, clubId)
    .filter(({ failReason }) => !failReason)
    .reduce((sum, { amount }) => sum + amount, 0);
  // After refunds of money that was already withdrawn, new income covers the difference first.
  return { income, balance: Math.max(income - withdrawn, 0) };
}

/** True while money waits for a payout, a withdrawal or the answer to a refund request. */
export const hasOpenSums = (db: BankDb, clubId: string, now: number): boolean =>
  readAccount(db, clubId, now).balance > 0 ||
  listEarnings(db, clubId, now).some(({ pending }) => pending.length > 0);

export const listWithdrawals = ({ withdrawals }: BankDb, clubId: string): Withdrawal[] =>
  withdrawals.filter((one) => one.clubId === clubId);

export function withdraw(db: BankDb, actor: Actor, amount: string, now: number): Withdrawal {
  checkOwnsMoney(db, actor);
  const { clubId, actorId } = actor;
  const merchant = db.merchants.get(actorId);
  if (!merchant || !isMerchant(db, actorId, now)) {
    throw refuse('NO_MERCHANT', '请先开通收款账户');
  }
  const fen = parseFen(amount);
  if (!fen) throw invalid('BAD_AMOUNT', '请输入合法金额');
  if (fen > readAccount(db, clubId, now).balance) {
    throw refuse('BALANCE_TOO_LOW', '不能超过可提现金额');
  }
  return writable(db).withdrawals.put({
    id: `withdrawal-${randomBytes(9).toString('base64url')}`,
    clubId,
    amount: fen,
    bankNo: merchant.bankNo,
    createdAt: now,
    failReason: '',
  });
}

/** Parses the digits, since floating-point yuan aren't exact. */
function parseFen(amount: string): number | undefined {
  const [, yuan, fen = ''] = /^(\d{1,9})(?:\.(\d{0,2}))?$/.exec(amount) ?? [];
  return yuan === undefined ? undefined : Number(yuan) * 100 + Number(fen.padEnd(2, '0'));
}

/** All who manage a club may see its income. Only the founder may withdraw it. */
export const checkSeesIncome = checkManages;

export function checkOwnsMoney(db: BankDb, { clubId, actorId }: Actor): void {
  if (roleOf(db, clubId, actorId) === ClubStuffRole.BOSS) return;
  throw new ApiError(403, 'NOT_CLUB_BOSS', '只有俱乐部的主理人可以提现');
}

const invalid = (code: string, message: string) => new ApiError(400, code, message);
const refuse = (code: string, message: string) => new ApiError(409, code, message);
const notFound = (code: string, message: string) => new ApiError(404, code, message);
