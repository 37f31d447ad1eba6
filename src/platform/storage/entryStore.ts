import { type DBSchema, type IDBPDatabase, openDB } from 'idb';

interface Schema extends DBSchema {
  /** Sealed values by box and key. */
  entries: { key: [box: string, key: string]; value: Uint8Array };
  keys: { key: string; value: CryptoKey };
}

interface Store {
  database: IDBPDatabase<Schema>;
  sealingKey: CryptoKey;
}

/** A finished write is on the disk, not on its way there. */
const strict = { durability: 'strict' } as const;

let opening: Promise<Store> | undefined;
let wasOpen = false;

/** A failed opening is tried again with the next access. */
function openStore(): Promise<Store> {
  opening ??= open().catch((error) => {
    opening = undefined;
    throw error;
  });
  return opening;
}

async function open(): Promise<Store> {
  // After giving way to a newer version, this one goes on with the database as it finds it.
  const database = await openDB<Schema>('peltra', wasOpen ? undefined : 1, {
    upgrade(created) {
      created.createObjectStore('entries');
      created.createObjectStore('keys');
    },
    // A newer version in another tab must not wait for this one to be closed.
    blocking(_current, _wanted, event) {
      (event.target as IDBDatabase).close();
      opening = undefined;
    },
    terminated: () => {
      opening = undefined;
    },
  });
  wasOpen = true;
  return { database, sealingKey: await takeSealingKey(database) };
}

/**
 * Tokens and chat signatures lie among the values, so every value is sealed with a key that scripts
 * can use but never read. Two tabs that start at once agree on the key that was stored first.
 */
async function takeSealingKey(database: IDBPDatabase<Schema>): Promise<CryptoKey> {
  const stored = await database.get('keys', 'sealing');
  if (stored) return stored;
  const created = await crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, false, [
    'encrypt',
    'decrypt',
  ]);
  const transaction = database.transaction('keys', 'readwrite', strict);
  const first = await transaction.store.get('sealing');
  if (!first) await transaction.store.put(created, 'sealing');
  await transaction.done;
  return first ?? created;
}

const ivLength = 12;

function sealing(iv: Uint8Array<ArrayBuffer>, box: string, key: string): AesGcmParams {
  // The place is part of the seal: a value that was moved to another one does not open.
  return { name: 'AES-GCM', iv, additionalData: new TextEncoder().encode(`${box}\n${key}`) };
}

async function seal(store: Store, box: string, key: string, value: Uint8Array<ArrayBuffer>) {
  const iv = crypto.getRandomValues(new Uint8Array(ivLength));
  const sealed = await crypto.subtle.encrypt(sealing(iv, box, key), store.sealingKey, value);
  const bytes = new Uint8Array(ivLength + sealed.byteLength);
  bytes.set(iv);
  bytes.set(new Uint8Array(sealed), ivLength);
  return bytes;
}

/** A value that can't be opened is as good as absent. */
async function unseal(store: Store, box: string, key: string, bytes: Uint8Array) {
  const copy = new Uint8Array(bytes);
  try {
    const params = sealing(copy.subarray(0, ivLength), box, key);
    return new Uint8Array(
      await crypto.subtle.decrypt(params, store.sealingKey, copy.subarray(ivLength)),
    );
  } catch {
    console.debug('stored value not readable:', box, key);
    return undefined;
  }
}

let lastWrite: Promise<unknown> = Promise.resolve();

/** Writes take effect in the order of asking; a resolved one survives the end of the app. */
function enqueueWrite(write: (store: Store) => Promise<unknown>): Promise<void> {
  const done = lastWrite.then(async () => {
    await write(await openStore());
  });
  lastWrite = done.catch(() => {});
  return done;
}

/** Values that live as long as the page, by box and key. */
type PageEntries = Map<string, Map<string, Uint8Array>>;

/**
 * A page that came over plain http from another machine gets no cryptography from the browser, and
 * nothing may lie in the clear.
 */
const unsealedEntries: PageEntries = new Map();
/** What a phone without free space has refused. It goes before what is stored. */
const refusedEntries: PageEntries = new Map();

function takePageBox(entries: PageEntries, box: string): Map<string, Uint8Array> {
  const taken = entries.get(box) ?? new Map<string, Uint8Array>();
  entries.set(box, taken);
  return taken;
}

function takeUnsealedBox(box: string): Map<string, Uint8Array> | undefined {
  return globalThis.crypto.subtle ? undefined : takePageBox(unsealedEntries, box);
}

export async function writeEntry(
  box: string,
  key: string,
  value: Uint8Array<ArrayBuffer>,
): Promise<void> {
  const unsealed = takeUnsealedBox(box);
  if (unsealed) {
    unsealed.set(key, value);
    return;
  }
  const refused = takePageBox(refusedEntries, box);
  await enqueueWrite(async (store) => {
    const sealed = await seal(store, box, key, value);
    try {
      const transaction = store.database.transaction('entries', 'readwrite', strict);
      await Promise.all([transaction.store.put(sealed, [box, key]), transaction.done]);
      refused.delete(key);
    } catch (error) {
      console.debug('value not stored:', box, key, error);
      refused.set(key, value);
      // The next start must not find the value before this one, such as a session that has ended.
      await removeStored(store, box, key);
    }
  });
}

async function removeStored({ database }: Store, box: string, key: string): Promise<void> {
  const transaction = database.transaction('entries', 'readwrite', strict);
  await Promise.all([transaction.store.delete([box, key]), transaction.done]);
}

export async function deleteEntry(box: string, key: string): Promise<void> {
  const unsealed = takeUnsealedBox(box);
  if (unsealed) {
    unsealed.delete(key);
    return;
  }
  await enqueueWrite(async (store) => {
    await removeStored(store, box, key);
    takePageBox(refusedEntries, box).delete(key);
  });
}

export async function readEntry(box: string, key: string): Promise<Uint8Array | undefined> {
  const unsealed = takeUnsealedBox(box);
  if (unsealed) return unsealed.get(key);
  await lastWrite;
  const refused = refusedEntries.get(box)?.get(key);
  if (refused) return refused;
  const store = await openStore();
  const sealed = await store.database.get('entries', [box, key]);
  return sealed && unseal(store, box, key, sealed);
}

export async function readBox(box: string): Promise<Map<string, Uint8Array>> {
  const unsealed = takeUnsealedBox(box);
  if (unsealed) return new Map(unsealed);
  await lastWrite;
  const store = await openStore();
  const range = IDBKeyRange.bound([box], [box, []]);
  const transaction = store.database.transaction('entries');
  const [places, values] = await Promise.all([
    transaction.store.getAllKeys(range),
    transaction.store.getAll(range),
  ]);
  const opened = await Promise.all(
    places.map(async ([, key], index) => {
      const value = await unseal(store, box, key, values[index] ?? new Uint8Array());
      return value ? [[key, value] as const] : [];
    }),
  );
  return new Map([...opened.flat(), ...takePageBox(refusedEntries, box)]);
}
