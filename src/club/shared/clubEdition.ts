import { ClubStuffRole } from '#/proto/gen/club_stuff_role_pb';
import type { TierLimitation_Post } from '#/proto/gen/subscription_pb';
import { FeatureControlService } from '#/services/featureControl';
import { getService } from '#/services/locator';
import { UserStateService } from '#/services/userState';
import { fetchSubscriptionStatus, isProfessionalAt } from './professionalEdition';

/** The edition of a club and its limits. */
export interface ClubEdition {
  /** False when the platform has switched the sale off. Nothing is locked then. */
  isOnSale: boolean;
  isProfessional: boolean;
  isBoss: boolean;
  /** The limits for campaigns. */
  limits?: TierLimitation_Post | undefined;
}

export async function loadClubEdition(
  clubId: string,
  subscription = fetchSubscriptionStatus(clubId),
): Promise<ClubEdition> {
  const [isOnSale, clubs, status] = await Promise.all([
    getService(FeatureControlService).isClubSubscriptionFeatureEnabled(),
    getService(UserStateService).refreshStaffClubs(),
    subscription,
  ]);
  const club = clubs.data?.find((one) => one.clubId === clubId);
  return {
    isOnSale,
    isProfessional: isProfessionalAt(status, Date.now()),
    isBoss: club?.role === ClubStuffRole.BOSS,
    limits: status.tier?.limitation?.postLimitation,
  };
}
