import { clubSubscriptionClient } from '#/data/clients';
import { appKeyValueCache } from '#/data/stores/keyValueCache';

/** Of the phone, whoever uses it. */
export const presentShownKey = 'hasShownClubProfessionalPresent';

/** Whether the club was given its professional edition and nobody has been told of it on this phone. */
export async function checkGiftSubscription(clubId: string): Promise<boolean> {
  if (await appKeyValueCache.readKeyValueBool(presentShownKey)) return false;
  const { isGift } = await clubSubscriptionClient().callGetGiftSubscription({}, { clubId });
  return isGift;
}
