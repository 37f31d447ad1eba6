/*
 * Offers the subscription plans for clubs, takes orders for them, and tells the staff of a club
 * which edition it has. The two methods about the current club work without one too: they answer
 * early with "none" or "no gift", before the club is looked up and the caller is checked.
 */
import { ClubSubscriptionService, SubscriptionStatus } from '#/proto/gen/subscription_pb';
import { implement } from '../rpc.ts';
import { orderPlan } from '../rules/subscriptions.ts';
import { plans, postLimits } from '../world/subscriptions.ts';
import { toTimestamp } from '../world/time.ts';
import { actorFor, checkIsStaff, findClub, isProfessional, statusOf } from './clubs.ts';

/** 29900 fen are "299", 3990 are "39.9". */
const toDecimal = (fen: number) => ({ value: String(fen / 100) });

export const subscriptionMethods = implement(ClubSubscriptionService, {
  // The index is the place in the list of plans. It is set after the spread, so it would replace
  // an index in the plan itself.
  listPlan: () => ({
    plans: plans.map(({ price, tagPrice, ...plan }, index) => ({
      ...plan,
      index,
      price: toDecimal(price),
      tagPrice: toDecimal(tagPrice),
    })),
  }),

  createPlanOrder({ planId }, call) {
    const { id } = orderPlan(call.database, actorFor(call), planId, Date.now());
    return { orderId: id, orderIdText: id };
  },

  getStatus(_, call) {
    const privilegeComparisonImageUrl = call.link('/pictures/editions/comparison.svg');
    // This must come before findClub, as there is no club to find or to check staff for. The
    // comparison picture is sent nonetheless.
    if (!call.clubId) return { status: SubscriptionStatus.NONE, privilegeComparisonImageUrl };
    const club = findClub(call.clubId, call);
    checkIsStaff(club.id, call);
    // Name and limit of posts are chosen together, so that they can't disagree.
    const [name, postLimitation] = isProfessional(club)
      ? ['专业版', postLimits.professional]
      : ['基础版', postLimits.basic];
    return {
      status: statusOf(club),
      subscriptionExpirationTime: club.professionalUntil
        ? toTimestamp(club.professionalUntil)
        : undefined,
      privilegeComparisonImageUrl,
      tier: { level: statusOf(club), name, limitation: { postLimitation } },
    };
  },

  getGiftSubscription(_, call) {
    if (!call.clubId) return { isGift: false };
    const club = findClub(call.clubId, call);
    checkIsStaff(club.id, call);
    // The mark alone isn't enough: once the club is no longer professional, the answer is false
    // even if it got its edition as a gift.
    return { isGift: club.isProfessionalGift && isProfessional(club) };
  },
});
