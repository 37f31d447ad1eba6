import { clubSubscriptionClient } from '#/data/clients';
import { type GetStatusResponse, SubscriptionStatus } from '#/proto/gen/subscription_pb';

/** The club is the one that heads the call. */
export const fetchSubscriptionStatus = () => clubSubscriptionClient().callGetStatus();

export const endOfSubscription = ({ subscriptionExpirationTime }: GetStatusResponse) =>
  Number(subscriptionExpirationTime?.seconds ?? 0) * 1000;

/** The backend may go on calling a club professional after its time has run out. */
export function isProfessionalAt(status: GetStatusResponse, now: number): boolean {
  return status.status === SubscriptionStatus.PROFESSIONAL && endOfSubscription(status) > now;
}
