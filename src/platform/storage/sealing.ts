import { type DBSchema, deleteDB, type IDBPDatabase } from 'idb';
import { generateUuid } from '../random/generateUuid';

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

/** What lies in a database stays a secret of this browser, and of the page where it has no cryptography. */
export interface Sealer {
  /** The place is part of the seal. */
  seal(place: string, value: unknown): Promise<Uint8Array<ArrayBuffer>>;
  unseal<T>(place: string, sealed: Uint8Array): Promise<T>;
}

/** Browsers hand no cryptography to a page that came over plain http from another machine. */
const canSeal = () => globalThis.crypto.subtle !== undefined;

/**
 * The name to open a database by. Nothing may lie in the clear, so without cryptography each page has
 * one of its own, which is of no use to any other page.
 */
export async function nameSealedDatabase(name: string): Promise<string> {
  if (canSeal()) return name;
  // What earlier pages have left. That of a page which is still open goes with it.
  for (const { name: found = '' } of await indexedDB.databases()) {
    if (found.startsWith(`${name} `)) void deleteDB(found);
  }
  return `${name} ${generateUuid()}`;
}

/** With what pages without cryptography have left of it. It waits until all tabs have closed the database. */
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

/** The page keeps the values to itself, and the database gets their numbers. */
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
