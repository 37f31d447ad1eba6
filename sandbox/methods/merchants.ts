import { ClubStuffRole } from '#/proto/gen/club_stuff_role_pb';
import { MerchantService, MerchantType } from '#/proto/gen/peltra/merchant_pb';
import { MerchantStatus } from '#/proto/gen/peltra/person_pb';
import type { Call } from '../call.ts';
import { implement } from '../rpc.ts';
import { hasBegun, isPaidFor } from '../rules/campaigns.ts';
import { chinaTime } from '../world/time.ts';

const formatFen = (fen: number) => (fen / 100).toFixed(2);

/** What the campaigns of somebody's own clubs have brought in since a moment, in fen. */
function sumIncome(personId: string, since: number, { database }: Call): number {
  const isBoss = ClubStuffRole.BOSS;
  const clubIds = database.clubStaff
    .filter((one) => one.personId === personId && one.role === isBoss)
    .map(({ clubId }) => clubId);
  const earning = new Set(
    database.posts
      .filter((post) => clubIds.includes(post.clubId) && hasBegun(post) && post.startsAt >= since)
      .map(({ id }) => id),
  );
  return database.tickets
    .filter(
      (ticket) =>
        earning.has(database.campaigns.get(ticket.campaignId)?.postId ?? '') &&
        isPaidFor(ticket, database),
    )
    .reduce((sum, { price, paidBack }) => sum + price - paidBack, 0);
}

export const merchantMethods = implement(MerchantService, {
  /** Nothing for somebody who has never opened an account. */
  getMerchantInfo(_, { database, person }) {
    const merchant = database.merchants.get(person.id);
    if (!merchant) return {};
    const { bankNo } = merchant;
    return {
      merchantInfo: { allowTransaction: true, status: MerchantStatus.NORMAL, bankNo },
      merchantType: MerchantType.INDIVIDUAL,
    };
  },

  queryMerchantAccount(_, call) {
    const merchant = call.database.merchants.get(call.person.id);
    if (!merchant) return {};
    const income = merchant.earnedBefore + sumIncome(merchant.id, 0, call);
    const balance = income - merchant.withdrawn;
    const today = chinaTime(Date.now(), '00:00');
    return {
      summaryIncome: formatFen(income),
      settleBalance: formatFen(balance),
      totalBalance: formatFen(balance),
      dayIncome: formatFen(sumIncome(merchant.id, today, call)),
      couldApplySettle: balance > 0,
    };
  },
});
