/*
 * Serves the money side of a club: opening a merchant account, reading income and balance, and
 * withdrawing. The rules module does the sums and keeps the records, while the methods here check
 * papers and rights and shape the replies. Amounts are whole fen until formatFen or toDecimal
 * turns them into yuan text at the very end. The account summary covers the clubs that the person
 * has founded, whereas the statistics are about a single club and check the right to see its
 * income first.
 */
import { ClubStuffRole } from '#/proto/gen/club_stuff_role_pb';
import { MerchantService, MerchantType } from '#/proto/gen/peltra/merchant_pb';
import { ApiError, type Call } from '../call.ts';
import { implement } from '../rpc.ts';
import {
  applyForAccount,
  checkOwnsMoney,
  checkSeesIncome,
  countTickets,
  type Earnings,
  findPaid,
  findStatus,
  listEarnings,
  listWithdrawals,
  payoutDelay,
  readAccount,
  renewPhotos,
  startEarnings,
  sumIncome,
  withdraw,
} from '../rules/merchants.ts';
import type { Withdrawal } from '../world/merchants.ts';
import type { Ticket } from '../world/orders.ts';
import { chinaTime, startOfMonth, toTimestamp } from '../world/time.ts';
import { findCampaign, findPost } from './campaignState.ts';
import { describeCampaign } from './campaigns.ts';
import { actorFor } from './clubs.ts';
import { pageOf } from './paging.ts';
import { describePerson, findOwnUpload } from './profiles.ts';

/**
 * Two decimals are kept even for round sums: 12345 becomes "123.45" and 5 becomes "0.05". The
 * result is text, so add up amounts before this step.
 */
const formatFen = (fen: number) => (fen / 100).toFixed(2);
const toDecimal = (fen: number) => ({ value: formatFen(fen) });

/** The club that the call names, if the person has founded it. Otherwise all clubs that they have founded. */
function findOwnClubs({ database, person, clubId }: Call): string[] {
  const own = database.clubStaff
    .filter(({ personId, role }) => personId === person.id && role === ClubStuffRole.BOSS)
    .map((staff) => staff.clubId);
  // Someone who founded clubs A and B gets only A if the call names A. If it names C, where they
  // are merely staff, they get both A and B. Without a club of their own the list is empty.
  return own.includes(clubId) ? [clubId] : own;
}

function describeEarnings(earnings: Earnings, call: Call) {
  const { campaign, post, pending, paid, fee } = earnings;
  // The group's name tells the groups of one post apart.
  const title = [campaign.groupName, post.title].filter(Boolean).join(' · ');
  // The title comes after the spread because it has to replace the one from describeCampaign. An
  // empty group name is filtered out above, which leaves the post's title without a separator.
  return {
    campaign: { ...describeCampaign(campaign, post, call), title },
    userPay: toDecimal(paid),
    serviceFee: toDecimal(fee),
    actualIncome: toDecimal(paid - fee),
    participateCount: countTickets(earnings),
    isPendingPayment: pending.length > 0,
  };
}

/**
 * One row for each person, with the sum of their tickets, and another one for tickets that they have returned for a
 * part of the price. `paidAt` is the time of the payout.
 */
function describePayers(tickets: readonly Ticket[], call: Call, paidAt?: number) {
  const finishTime = paidAt === undefined ? undefined : toTimestamp(paidAt);
  const rows = new Map<string, { personId: string; paid: number; refund: number }>();
  for (const ticket of tickets) {
    const { holderId: personId, paidBack } = ticket;
    // The flag splits a person's tickets into two rows. If paidBack is 0, 0 and 2500 for three
    // tickets, the first two are summed in one row and the third gets its own, with a refund of
    // "25.00". Rows keep the order in which their first ticket appeared.
    const key = `${personId} ${paidBack > 0}`;
    const { paid, refund } = rows.get(key) ?? { paid: 0, refund: 0 };
    rows.set(key, { personId, paid: paid + findPaid(ticket), refund: refund + paidBack });
  }
  return [...rows.values()].flatMap(({ personId, paid, refund }) => {
    const person = call.database.people.get(personId);
    // A payer who is no longer stored is left out of the rows. The totals of the campaign come
    // from the earnings, so they don't change.
    if (!person) return [];
    const summary = { refund: toDecimal(refund) };
    return { user: describePerson(person, call), userPay: toDecimal(paid), summary, finishTime };
  });
}

/**
 * The time is negated so that ascending order puts the newest withdrawal first.
 */
const latestFirst = ({ createdAt }: Withdrawal) => [-createdAt];

export const merchantMethods = implement(MerchantService, {
  /** Empty for a person who has never opened an account. */
  getMerchantInfo(_, { database, person }) {
    const merchant = database.merchants.get(person.id);
    if (!merchant) return {};
    const status = findStatus(merchant, Date.now());
    // The stored failReason belongs to the stored status. If findStatus already gives another
    // status for the present moment, the old reason no longer fits and is left empty.
    const isAnswered = status === merchant.status;
    return {
      merchantInfo: { allowTransaction: true, status, bankNo: merchant.bankNo },
      merchantType: merchant.type,
      failReason: isAnswered ? merchant.failReason : '',
    };
  },

  createMerchant(request, call) {
    const { bankNo, idCardNo, name, bankCellphone } = request;
    checkComplete([name, bankCellphone]);
    // Both photos are looked up for the check alone. This comes before applyForAccount, so a bad
    // upload leaves no application behind.
    findOwnUpload(request.idCardPortraitSideObjectId, call);
    findOwnUpload(request.idCardEmblemSideObjectId, call);
    const type = MerchantType.INDIVIDUAL;
    const application = { personId: call.person.id, type, bankNo, idCardNo };
    const code = applyForAccount(call.database, application, Date.now());
    return { signUrl: call.link(`/pages/contract.html?code=${code}`) };
  },

  /** Companies sign on their bank's page, which is on another host and can't be shown in a frame. */
  createIndividualBusinessMerchant(request, call) {
    const { accountType: type, bankAccountNo: bankNo, legalPersonIdCardNo: idCardNo } = request;
    // Individuals apply through createMerchant. This test also narrows the type for the
    // application below.
    if (type !== MerchantType.INDIVIDUAL_BUSINESS && type !== MerchantType.COMPANY) {
      throw new ApiError(400, 'BAD_MERCHANT_TYPE', '请先选择收款账户类型');
    }
    const { contactName, contactCellphone, legalPersonName, legalPersonCellphone } = request;
    const { payeeName, licenseNo, bankChannelNo } = request;
    checkComplete([contactName, contactCellphone, legalPersonName, legalPersonCellphone]);
    checkComplete([payeeName, licenseNo, bankChannelNo]);
    findOwnUpload(request.licenseObjectId, call);
    findOwnUpload(request.idCardPortraitSideObjectId, call);
    findOwnUpload(request.idCardEmblemSideObjectId, call);
    const application = { personId: call.person.id, type, bankNo, idCardNo };
    const code = applyForAccount(call.database, application, Date.now());
    const signUrl = call.link(`/pages/contract.html?code=${code}`);
    return { signUrl: signUrl.replace('//localhost', '//bank.localhost') };
  },

  updateMerchantImage({ choice }, call) {
    if (!choice.value) throw new ApiError(400, 'PHOTOS_MISSING', '请上传身份证照片');
    findOwnUpload(choice.value.idCardPortraitSideObjectId, call);
    findOwnUpload(choice.value.idCardEmblemSideObjectId, call);
    // The licence is optional here, unlike in the company application, because individuals have
    // none to renew.
    if (choice.value.licenseObjectId) findOwnUpload(choice.value.licenseObjectId, call);
    renewPhotos(call.database, call.person.id, Date.now());
    return {};
  },

  queryMerchantAccount(_, call) {
    const { database } = call;
    const now = Date.now();
    const clubIds = findOwnClubs(call);
    const accounts = clubIds.map((clubId) => readAccount(database, clubId, now));
    const income = accounts.reduce((sum, account) => sum + account.income, 0);
    // An empty reply stands for a person who has neither earned anything nor opened an account.
    // Income without an account is still shown, so that they can see what is waiting for them.
    if (income === 0 && !database.merchants.get(call.person.id)) return {};
    const balance = accounts.reduce((sum, account) => sum + account.balance, 0);
    const today = clubIds
      .flatMap((clubId) => listEarnings(database, clubId, now))
      .filter(({ post }) => post.startsAt >= chinaTime(now, '00:00'));
    return {
      summaryIncome: formatFen(income),
      settleBalance: formatFen(balance),
      totalBalance: formatFen(balance),
      dayIncome: formatFen(sumIncome(today)),
      couldApplySettle: balance > 0,
    };
  },

  operateStatsTotal(_, call) {
    checkSeesIncome(call.database, actorFor(call));
    const { income, balance } = readAccount(call.database, call.clubId, Date.now());
    return {
      settleBalance: toDecimal(balance),
      summaryIncome: toDecimal(income),
      // Organisers can't enter their costs yet.
      summaryExpenditure: toDecimal(0),
    };
  },

  /** A campaign belongs to the month in which it starts. Future ones are left out. */
  operateStatsByMonth({ year, month }, call) {
    checkSeesIncome(call.database, actorFor(call));
    const now = Date.now();
    // The end is exclusive, so a campaign that starts exactly at the turn of the month is counted
    // once, in the new month. For the last month of a year, startOfMonth has to carry the month
    // past the end into the next year.
    const [start, end] = [startOfMonth(year, month), startOfMonth(year, month + 1)];
    // A campaign that hasn't started is kept if present already holds tickets. The total below is
    // summed from the same filtered list, so it matches the rows.
    const earnings = listEarnings(call.database, call.clubId, now)
      .filter(({ post }) => post.startsAt >= start && post.startsAt < end)
      .filter(({ post, present }) => post.startsAt <= now || present.length > 0)
      .sort((first, second) => second.post.startsAt - first.post.startsAt);
    return {
      items: earnings.map((one) => describeEarnings(one, call)),
      summaryIncome: toDecimal(sumIncome(earnings)),
    };
  },

  operateStatsByCampaign({ campaignId }, call) {
    const campaign = findCampaign(campaignId, call);
    const post = findPost(campaign.postId, call);
    // Rights are checked against the club of the post, because the campaign can belong to another
    // club than the one the call names.
    checkSeesIncome(call.database, actorFor(call, post.clubId));
    const earnings =
      listEarnings(call.database, post.clubId, Date.now()).find(
        (one) => one.campaign.id === campaignId,
      ) ?? startEarnings(campaign, post);
    // The three groups of tickets are summed separately, so one person can appear in several of
    // them. Absent ones carry a payout time, counted from the start of the event, and pending ones
    // have none.
    return {
      operateStatsForCampaign: describeEarnings(earnings, call),
      items: describePayers(earnings.present, call),
      unfinishedItems: [
        ...describePayers(earnings.absent, call, post.startsAt + payoutDelay),
        ...describePayers(earnings.pending, call),
      ],
    };
  },

  applySettle({ amt }, call) {
    // The amount is passed on as text, and a missing one as empty text, so withdraw has to judge
    // whether it is valid.
    withdraw(call.database, actorFor(call), amt?.value ?? '', Date.now());
    return {};
  },

  queryApplyList({ pagination }, call) {
    checkOwnsMoney(call.database, actorFor(call));
    const withdrawals = listWithdrawals(call.database, call.clubId);
    const { page, nextCursor } = pageOf(withdrawals, pagination, latestFirst);
    return {
      applyList: page.map(({ amount, bankNo, createdAt, failReason }) => ({
        amt: toDecimal(amount),
        bankNo,
        createdTime: toTimestamp(createdAt),
        success: !failReason,
        reason: failReason,
      })),
      cursor: nextCursor,
    };
  },
});

/**
 * Text that consists of spaces counts as missing. The bank and card numbers aren't checked here
 * but go to applyForAccount.
 */
function checkComplete(texts: readonly string[]): void {
  if (texts.every((text) => text.trim())) return;
  throw new ApiError(400, 'PAPERS_INCOMPLETE', '资料不完整，请补充后重新提交');
}
