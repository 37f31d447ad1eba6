import { create } from '@bufbuild/protobuf';
import { clubSubscriptionClient } from '#/data/clients';
import { appKeyValueCache } from '#/data/stores/keyValueCache';
import { GetGiftSubscriptionRequestSchema } from '#/proto/gen/subscription_pb';

/** Whether the club was given its professional edition and nobody has been told of it on this phone. */
export async function checkGiftSubscription(): Promise<boolean> {
  if (await appKeyValueCache.readKeyValueBool('hasShownClubProfessionalPresent')) return false;
  const request = create(GetGiftSubscriptionRequestSchema);
  const { isGift } = await clubSubscriptionClient().callGetGiftSubscription(request);
  return isGift;
}
