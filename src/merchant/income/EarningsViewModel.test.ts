/*
 * Checks which amount is sent when the balance changes during a withdrawal, with a spy in place of
 * the real request.
 */
import 'fake-indexeddb/auto';
import { create } from '@bufbuild/protobuf';
import { expect, it, vi } from 'vitest';
import { userKeyValueCache } from '#/data/stores/keyValueCache';
import { OperateStatsTotalResponseSchema } from '#/proto/gen/peltra/merchant_pb';
import { MerchantRepository } from '../shared/MerchantRepository';
import { EarningsViewModel } from './EarningsViewModel';

it('withdraws the sum that was read, also when a newer balance arrives during the tap', async () => {
  await userKeyValueCache.openKeyValueBox('owner');
  const merchant = new MerchantRepository('c1');
  const submit = vi.spyOn(merchant, 'submitApplySettle').mockResolvedValue();
  const model = new EarningsViewModel(merchant);
  const showBalance = (value: string) =>
    model.totals.setViewStateSuccess(
      create(OperateStatsTotalResponseSchema, { settleBalance: { value } }),
    );
  showBalance('100');
  // No amount was chosen, so the whole balance counts. It is read before the first await, and the
  // 900 set on the next line comes too late to change it.
  const withdrawal = model.withdraw();
  showBalance('900');
  await withdrawal;
  expect(submit).toHaveBeenCalledExactlyOnceWith('100.00');
});
