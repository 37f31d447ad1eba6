/*
 * Decides whether to offer the upgrade by combining the sale switch, the user's role and the
 * club's subscription. One particular user id gets false before any of these is requested.
 */
import { AppShellService } from '#/services/appShell';
import { getService } from '#/services/locator';
import { UserProfileStore } from '#/services/userProfileStore';
import { loadClubEdition } from './clubEdition';
import { fetchSubscriptionStatus } from './professionalEdition';

/** True if the user owns the club and it has no professional edition yet. */
export async function checkUpgradeOffer(clubId: string): Promise<boolean> {
  const { saleFreeUserId } = getService(AppShellService);
  if (getService(UserProfileStore).getCurrentUserProfile()?.id === saleFreeUserId) return false;
  // Passed on without `await`, so it runs alongside the other requests. It replaces the default
  // request, which has no limit of 5000 ms.
  const subscription = fetchSubscriptionStatus(clubId, { timeoutMs: 5000 });
  const { isOnSale, isBoss, isProfessional } = await loadClubEdition(clubId, subscription);
  return isOnSale && isBoss && !isProfessional;
}
