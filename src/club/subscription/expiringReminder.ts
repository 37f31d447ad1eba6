import { userKeyValueCache } from '#/data/stores/keyValueCache';
import { ClubStuffRole } from '#/proto/gen/club_stuff_role_pb';
import type { GetStatusResponse } from '#/proto/gen/subscription_pb';
import { getService } from '#/services/locator';
import { AppSession } from '#/services/session';
import { UserStateService } from '#/services/userState';
import { openProfessionalExpiring } from '../routes';
import { endOfSubscription, isProfessionalAt } from '../shared/professionalEdition';

const lastShownKey = 'latestTimeShowProfessionalExpiringDialog';
const hour = 3_600_000;
const day = 24 * hour;

/** Reminds the founder of the current club when its edition ends within two days, at most once in thirty days. */
export async function showProfessionalExpiringIfDue(): Promise<void> {
  const session = getService(AppSession);
  const { token } = session;
  const cache = userKeyValueCache.box;
  const lastShown = await cache.getKeyValue(lastShownKey);
  console.debug(`${lastShownKey}:`, lastShown);
  const now = new Date();
  if (lastShown instanceof Date && !isReminderDue(lastShown, now)) return;
  const userState = getService(UserStateService);
  await userState.refreshStaffClubs();
  // Managers can't renew it.
  if (userState.currentClub.getValue()?.role !== ClubStuffRole.BOSS) return;
  const status = await userState.getClubSubscriptionStatus();
  // The user may have logged out meanwhile.
  if (!isAboutToEnd(status, now) || session.token !== token) return;

  const clubId = userState.currentClubId;
  openProfessionalExpiring({ clubId, expiresAt: new Date(endOfSubscription(status)) });
  await cache.putKeyValue(lastShownKey, now);
}

/** Also true for a time in the future: the phone's clock was wrong then. */
export function isReminderDue(lastShown: Date, now: Date): boolean {
  const age = now.getTime() - lastShown.getTime();
  return age < 0 || age >= 30 * day;
}

/** Counts whole hours: 48.5 hours still count as 48. */
export function isAboutToEnd(status: GetStatusResponse, now: Date): boolean {
  const hoursLeft = Math.floor((endOfSubscription(status) - now.getTime()) / hour);
  return isProfessionalAt(status, now.getTime()) && hoursLeft <= 48;
}
