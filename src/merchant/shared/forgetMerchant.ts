import { userKeyValueCache } from '#/data/stores/keyValueCache';
import type { DraftKind } from '#/data/stores/PersonalDraft';

export const merchantInfoKey = 'merchant_info';
export const papersKind: DraftKind = 'merchant_papers';

/** Call at log-out: the cached account has a bank account number. */
export function forgetMerchant(): void {
  void userKeyValueCache.removeKeyValue(merchantInfoKey);
}
