import { clubSubscriptionClient } from '#/data/clients';
import { appKeyValueCache } from '#/data/stores/keyValueCache';

/** Stored for the phone, not for the user. */
export const presentShownKey = 'hasShownClubProfessionalPresent';

/** True if the club got the professional edition as a gift and this phone hasn't shown it yet. */
export async function checkGiftSubscription(clubId: string): Promise<boolean> {
  if (await appKeyValueCache.readKeyValueBool(presentShownKey)) return false;
  const { isGift } = await clubSubscriptionClient().callGetGiftSubscription({}, { clubId });
  return isGift;
}
