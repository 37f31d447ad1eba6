import { type DBSchema, deleteDB, type IDBPDatabase } from 'idb';
import { generateUuid } from '../random/generateUuid';

/** The store of the encryption key, which each encrypted database has. */
export interface SealingKeys {
  keys: { key: string; value: CryptoKey };
}

/**
 * The key that encrypts a database. Scripts can use it but never read it. If two tabs create one at the same time, both
 * use the one that was stored first.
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
  // The place is authenticated: a value that was moved to another place can't be decrypted.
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

/** Undefined when the value was encrypted with another key or for another place. */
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

/**
 * Encrypts values for a database. Without https there is no `crypto.subtle`: then the values stay in the page's memory.
 */
export interface Sealer {
  /** The same place is needed for `unseal`. */
  seal(place: string, value: unknown): Promise<Uint8Array<ArrayBuffer>>;
  unseal<T>(place: string, sealed: Uint8Array): Promise<T>;
}

/** Browsers have no `crypto.subtle` on pages without https. */
const canSeal = () => globalThis.crypto.subtle !== undefined;

/**
 * The name to open a database by. Without cryptography each page gets its own database, since its rows mean nothing to
 * other pages.
 */
export async function nameSealedDatabase(name: string): Promise<string> {
  if (canSeal()) return name;
  // Delete the databases of earlier pages. One that is still open is deleted when its page closes it.
  for (const { name: found = '' } of await indexedDB.databases()) {
    if (found.startsWith(`${name} `)) void deleteDB(found);
  }
  return `${name} ${generateUuid()}`;
}

/** Also deletes the databases of pages without cryptography. Waits until all tabs have closed them. */
export async function deleteSealedDatabase(name: string): Promise<void> {
  const databases = await indexedDB.databases();
  const names = databases.flatMap(({ name: found = '' }) => found);
  const meant = names.filter((found) => found === name || found.startsWith(`${name} `));
  await Promise.all(meant.map((found) => deleteDB(found)));
}

export async function takeSealer<Schema extends DBSchema & SealingKeys>(
  opened: IDBPDatabase<Schema>,
): Promise<Sealer> {
  if (!canSeal()) return newPageSealer();
  const key = await takeSealingKey(opened);
  return {
    seal: (place, value) => sealBytes(key, place, writeJson(value)),
    async unseal(place, sealed) {
      const bytes = await unsealBytes(key, place, sealed);
      if (!bytes) throw new Error(`not readable: ${place}`);
      return readJson(bytes);
    },
  };
}

/** The fallback without cryptography: keeps the values in memory and stores only their numbers. */
function newPageSealer(): Sealer {
  const values: Uint8Array[] = [];
  return {
    seal: async (_place, value) => writeJson(values.push(writeJson(value)) - 1),
    async unseal(place, sealed) {
      const value = values[readJson<number>(sealed)];
      if (!value) throw new Error(`not readable: ${place}`);
      return readJson(value);
    },
  };
}

const writeJson = (value: unknown) => new TextEncoder().encode(JSON.stringify(value));
const readJson = <T>(bytes: Uint8Array) => JSON.parse(new TextDecoder().decode(bytes)) as T;
