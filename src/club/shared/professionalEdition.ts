import { clubSubscriptionClient } from '#/data/clients';
import type { RpcCallOptions } from '#/data/postRpc';
import { type GetStatusResponse, SubscriptionStatus } from '#/proto/gen/subscription_pb';

/** By default for the current club. */
export const fetchSubscriptionStatus = (clubId?: string, options?: RpcCallOptions) =>
  clubSubscriptionClient().callGetStatus({}, { ...options, clubId });

export const endOfSubscription = ({ subscriptionExpirationTime }: GetStatusResponse) =>
  Number(subscriptionExpirationTime?.seconds ?? 0) * 1000;

/** Check the time too: the backend may still return PROFESSIONAL after the end. */
export function isProfessionalAt(status: GetStatusResponse, now: number): boolean {
  return status.status === SubscriptionStatus.PROFESSIONAL && endOfSubscription(status) > now;
}
