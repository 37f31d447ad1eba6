import { clubSubscriptionClient } from '#/data/clients';
import type { RpcCallOptions } from '#/data/postRpc';
import { type GetStatusResponse, SubscriptionStatus } from '#/proto/gen/subscription_pb';

/** Of the current club, unless another one is named. */
export const fetchSubscriptionStatus = (clubId?: string, options?: RpcCallOptions) =>
  clubSubscriptionClient().callGetStatus({}, { ...options, clubId });

export const endOfSubscription = ({ subscriptionExpirationTime }: GetStatusResponse) =>
  Number(subscriptionExpirationTime?.seconds ?? 0) * 1000;

/** The backend may go on calling a club professional after its time has run out. */
export function isProfessionalAt(status: GetStatusResponse, now: number): boolean {
  return status.status === SubscriptionStatus.PROFESSIONAL && endOfSubscription(status) > now;
}
