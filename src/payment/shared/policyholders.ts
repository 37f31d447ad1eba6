import { peltraClient } from '#/data/clients';
import { type IdentityInfo, IdentityScene } from '#/proto/gen/peltra/identity_pb';

/** Whom the person may have insured with an order. */
export async function listPolicyholders(): Promise<IdentityInfo[]> {
  const scene = IdentityScene.BEFORE_PAY;
  return (await peltraClient().callListIdentityInfos({ scene })).identityInfos;
}

/** The ids of a JSON list; none for any other text. */
export function parseIds(text: string): string[] {
  try {
    const ids: unknown = JSON.parse(text);
    return Array.isArray(ids) ? ids.map(String) : [];
  } catch {
    return [];
  }
}
