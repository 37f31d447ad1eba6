import { peltraClient } from '#/data/clients';
import { userKeyValueCache } from '#/data/stores/keyValueCache';
import { wrapAsViewState } from '#/data/viewState';
import { openRoute } from '#/navigation/openRoute';
import { MsgType } from '#/proto/gen/peltra/club_pb';
import { handselProfessionalRoute } from '../routes';

const lastOfferKey = 'latestTimeShowSettledInDialogKey';
const hasSentKey = 'hasSendNoSettledInMessageKey';
const day = 24 * 3_600_000;

/**
 * Whether the person may go. Once a day they are first shown what they would miss; whoever then goes
 * all the same hears from the secretary, once.
 */
export async function leaveForm(now: Date): Promise<boolean> {
  const cache = userKeyValueCache.box;
  if (isOfferDue(await cache.getKeyValue(lastOfferKey), now)) {
    void openRoute(handselProfessionalRoute);
    await cache.putKeyValue(lastOfferKey, now);
    return false;
  }
  if (!(await cache.readKeyValueBool(hasSentKey))) {
    const msgType = MsgType.CLOSE_CLUB_CREATE;
    void wrapAsViewState(peltraClient().callSendMsgBySecretary({ msgType }));
    await cache.putKeyValue(hasSentKey, true);
  }
  return true;
}

/** A clock that was ahead has left a time to come; it doesn't count. */
function isOfferDue(lastOffer: unknown, now: Date): boolean {
  if (!(lastOffer instanceof Date)) return true;
  const age = now.getTime() - lastOffer.getTime();
  return age < 0 || age >= day;
}
