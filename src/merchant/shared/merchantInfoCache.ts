import { runCachedRequest } from '#/data/cachedRequest';
import { merchantClient } from '#/data/clients';
import { newExpiringData } from '#/data/expiringValue';
import { putExpiringEntry, readExpiringEntry } from '#/data/stores/expiringEntry';
import { userKeyValueCache } from '#/data/stores/keyValueCache';
import {
  newEmptyViewState,
  newSuccessViewState,
  type ViewState,
  wrapAsViewState,
} from '#/data/viewState';
import { messageFromProtoJson, messageToProtoJson } from '#/proto/fieldNumberJson';
import {
  type GetMerchantInfoResponse,
  GetMerchantInfoResponseSchema,
} from '#/proto/gen/peltra/merchant_pb';
import { merchantInfoKey, papersKind } from './forgetMerchant';
import { isAccountOpen } from './reviewedAccount';

const lifetimeMs = 3_600_000;

/** Counts the changes of the account, so that an answer from before a change isn't cached. */
let changes = 0;

/**
 * The user's merchant account: the cached one if it is less than an hour old. Refreshes the cache in the background.
 */
export function getMerchantInfo(): Promise<ViewState<GetMerchantInfoResponse>> {
  const { box } = userKeyValueCache;
  const changesBefore = changes;
  return runCachedRequest<GetMerchantInfoResponse>({
    policy: 'cacheFirst',
    fetcher: () => wrapAsViewState(merchantClient().callGetMerchantInfo()),
    reader: async () => {
      const entry = await readExpiringEntry(box, merchantInfoKey);
      const info =
        entry && messageFromProtoJson(GetMerchantInfoResponseSchema, JSON.stringify(entry.data));
      return info ? newSuccessViewState(info) : newEmptyViewState();
    },
    writer: async ({ data }) => {
      if (!data || changesBefore !== changes) return;
      const fields = JSON.parse(messageToProtoJson(GetMerchantInfoResponseSchema, data));
      await putExpiringEntry(box, merchantInfoKey, newExpiringData(fields, lifetimeMs));
      // The account is open, so the draft of the papers isn't needed any more.
      if (isAccountOpen(data)) await box.removeKeyValue(papersKind);
    },
  });
}

/** Call after a change of the account. */
export async function forgetMerchantInfo(): Promise<void> {
  changes++;
  await userKeyValueCache.removeKeyValue(merchantInfoKey);
}
