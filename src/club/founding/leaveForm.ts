import { peltraClient } from '#/data/clients';
import { userKeyValueCache } from '#/data/stores/keyValueCache';
import { wrapAsViewState } from '#/data/viewState';
import { openRoute } from '#/navigation/openRoute';
import { MsgType } from '#/proto/gen/peltra/club_pb';
import { handselProfessionalRoute } from '../routes';

const lastOfferKey = 'latestTimeShowSettledInDialogKey';
const hasSentKey = 'hasSendNoSettledInMessageKey';
const day = 24 * 3_600_000;

/** Once a day, somebody who wants to leave is first shown what they would miss. True when they are. */
export async function showDueOffer(now: Date): Promise<boolean> {
  const cache = userKeyValueCache.box;
  if (!isOfferDue(await cache.getKeyValue(lastOfferKey), now)) return false;
  void openRoute(handselProfessionalRoute);
  await cache.putKeyValue(lastOfferKey, now);
  return true;
}

/** The secretary writes to somebody who has left all the same, once. */
export async function tellSecretary(): Promise<void> {
  const cache = userKeyValueCache.box;
  if (await cache.readKeyValueBool(hasSentKey)) return;
  const msgType = MsgType.CLOSE_CLUB_CREATE;
  void wrapAsViewState(peltraClient().callSendMsgBySecretary({ msgType }));
  await cache.putKeyValue(hasSentKey, true);
}

/** A clock that was ahead has left a time to come; it doesn't count. */
function isOfferDue(lastOffer: unknown, now: Date): boolean {
  if (!(lastOffer instanceof Date)) return true;
  const age = now.getTime() - lastOffer.getTime();
  return age < 0 || age >= day;
}
