import { MerchantType } from '#/proto/gen/peltra/merchant_pb';
import { findContract, sign } from '../rules/merchants.ts';
import type { WorldDatabase } from '../world/index.ts';

/** The contract for a payment account. Everybody who has its code may sign it. */
export function describeContract({ code }: { code: string }, database: WorldDatabase) {
  const { type, bankNo } = findContract(database, code);
  return { isPersonal: type === MerchantType.INDIVIDUAL, bankNo };
}

export function signContract(
  { code, outcome }: Record<'code' | 'outcome', string>,
  database: WorldDatabase,
) {
  sign(database, code, outcome, Date.now());
  return {};
}
