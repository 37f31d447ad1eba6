import { userKeyValueCache } from '#/data/stores/keyValueCache';
import type { DraftKind } from '#/data/stores/PersonalDraft';

export const merchantInfoKey = 'merchant_info';
export const papersKind: DraftKind = 'merchant_papers';

/** For a log-out: it knows the number of a bank account. */
export function forgetMerchant(): void {
  void userKeyValueCache.removeKeyValue(merchantInfoKey);
}
