import { userKeyValueCache } from '#/data/stores/keyValueCache';

export const merchantInfoKey = 'merchant_info';
export const papersKey = 'merchant_papers';

/** For a log-out: both know the numbers of a bank account. */
export function forgetMerchant(): void {
  void userKeyValueCache.removeKeyValue(merchantInfoKey);
  void userKeyValueCache.removeKeyValue(papersKey);
}
