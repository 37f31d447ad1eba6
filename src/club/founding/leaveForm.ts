import { peltraClient } from '#/data/clients';
import { userKeyValueCache } from '#/data/stores/keyValueCache';
import { wrapAsViewState } from '#/data/viewState';
import { openRoute } from '#/navigation/openRoute';
import { MsgType } from '#/proto/gen/peltra/club_pb';
import { handselProfessionalRoute } from '../routes';

const lastOfferKey = 'latestTimeShowSettledInDialogKey';
const hasSentKey = 'hasSendNoSettledInMessageKey';
const day = 24 * 3_600_000;

/** Shows the offer at most once a day. Returns true if it was shown, so the form stays open. */
export async function showDueOffer(now: Date): Promise<boolean> {
  const cache = userKeyValueCache.box;
  if (!isOfferDue(await cache.getKeyValue(lastOfferKey), now)) return false;
  void openRoute(handselProfessionalRoute);
  await cache.putKeyValue(lastOfferKey, now);
  return true;
}

/** Asks the backend to send a message from the secretary, once per user. */
export async function tellSecretary(): Promise<void> {
  const cache = userKeyValueCache.box;
  if (await cache.readKeyValueBool(hasSentKey)) return;
  const msgType = MsgType.CLOSE_CLUB_CREATE;
  void wrapAsViewState(peltraClient().callSendMsgBySecretary({ msgType }));
  await cache.putKeyValue(hasSentKey, true);
}

/** Ignores a time in the future: the phone's clock was wrong then. */
function isOfferDue(lastOffer: unknown, now: Date): boolean {
  if (!(lastOffer instanceof Date)) return true;
  const age = now.getTime() - lastOffer.getTime();
  return age < 0 || age >= day;
}
