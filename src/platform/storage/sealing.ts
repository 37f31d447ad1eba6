import type { DBSchema, IDBPDatabase } from 'idb';

/** The part of a database that holds its sealing key. */
export interface SealingKeys {
  keys: { key: string; value: CryptoKey };
}

/**
 * What is worth stealing is sealed with a key that scripts can use but never read. Two tabs that start
 * at once agree on the key that was stored first.
 */
export async function takeSealingKey<Schema extends DBSchema & SealingKeys>(
  opened: IDBPDatabase<Schema>,
): Promise<CryptoKey> {
  const database = opened as unknown as IDBPDatabase<DBSchema & SealingKeys>;
  const stored = await database.get('keys', 'sealing');
  if (stored) return stored;
  const created = await crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, false, [
    'encrypt',
    'decrypt',
  ]);
  const transaction = database.transaction('keys', 'readwrite', { durability: 'strict' });
  const first = await transaction.store.get('sealing');
  if (!first) await transaction.store.put(created, 'sealing');
  await transaction.done;
  return first ?? created;
}

const ivLength = 12;

function sealing(iv: Uint8Array<ArrayBuffer>, place: string): AesGcmParams {
  // The place is part of the seal: a value that was moved to another one does not open.
  return { name: 'AES-GCM', iv, additionalData: new TextEncoder().encode(place) };
}

export async function sealBytes(
  key: CryptoKey,
  place: string,
  value: Uint8Array<ArrayBuffer>,
): Promise<Uint8Array<ArrayBuffer>> {
  const iv = crypto.getRandomValues(new Uint8Array(ivLength));
  const sealed = await crypto.subtle.encrypt(sealing(iv, place), key, value);
  const bytes = new Uint8Array(ivLength + sealed.byteLength);
  bytes.set(iv);
  bytes.set(new Uint8Array(sealed), ivLength);
  return bytes;
}

/** Undefined for what was sealed with another key or for another place. */
export async function unsealBytes(
  key: CryptoKey,
  place: string,
  bytes: Uint8Array,
): Promise<Uint8Array<ArrayBuffer> | undefined> {
  const copy = new Uint8Array(bytes);
  try {
    const params = sealing(copy.subarray(0, ivLength), place);
    return new Uint8Array(await crypto.subtle.decrypt(params, key, copy.subarray(ivLength)));
  } catch {
    return undefined;
  }
}

/** As JSON. Without a key it lies in the clear: browsers hand none to a page that came over plain http. */
export async function sealJson(
  key: CryptoKey | undefined,
  place: string,
  value: unknown,
): Promise<Uint8Array<ArrayBuffer>> {
  const bytes = new TextEncoder().encode(JSON.stringify(value));
  return key ? sealBytes(key, place, bytes) : bytes;
}

export async function unsealJson<T>(
  key: CryptoKey | undefined,
  place: string,
  sealed: Uint8Array,
): Promise<T> {
  const bytes = key ? await unsealBytes(key, place, sealed) : sealed;
  if (!bytes) throw new Error(`not readable: ${place}`);
  return JSON.parse(new TextDecoder().decode(bytes)) as T;
}
