import { clubSubscriptionClient } from '#/data/clients';
import { appKeyValueCache } from '#/data/stores/keyValueCache';

/** Whether the club was given its professional edition and nobody has been told of it on this phone. */
export async function checkGiftSubscription(): Promise<boolean> {
  if (await appKeyValueCache.readKeyValueBool('hasShownClubProfessionalPresent')) return false;
  const { isGift } = await clubSubscriptionClient().callGetGiftSubscription();
  return isGift;
}
