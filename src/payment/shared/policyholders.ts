import { peltraClient } from '#/data/clients';
import { type IdentityInfo, IdentityScene } from '#/proto/gen/peltra/identity_pb';

/** The people whom the person can insure with an order. */
export async function listPolicyholders(): Promise<IdentityInfo[]> {
  const scene = IdentityScene.BEFORE_PAY;
  return (await peltraClient().callListIdentityInfos({ scene })).identityInfos;
}

/** Returns an empty list for any text that isn't a JSON list. */
export function parseIds(text: string): string[] {
  try {
    const ids: unknown = JSON.parse(text);
    return Array.isArray(ids) ? ids.map(String) : [];
  } catch {
    return [];
  }
}
