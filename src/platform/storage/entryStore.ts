import type { DBSchema, IDBPDatabase, IDBPObjectStore } from 'idb';
import { openAtLeast } from './openAtLeast';
import { type SealingKeys, sealBytes, takeSealingKey, unsealBytes } from './sealing';

interface Schema extends DBSchema, SealingKeys {
  /** Encrypted values by box and key. */
  entries: { key: [box: string, key: string]; value: Uint8Array };
}

interface Store {
  database: IDBPDatabase<Schema>;
  sealingKey: CryptoKey;
}

/** The write is on the disk when the transaction ends. */
const strict = { durability: 'strict' } as const;

/**
 * On some phones IndexedDB never answers. The app then goes on without the stored values, and the user must log in. A
 * busy phone may need seconds for the first answer. Shorter than the time after which the launch screen offers a retry.
 */
const openTimeoutMs = 8000;

let takeStore: (() => Promise<Store | undefined>) | undefined;

/** Undefined when the database can't be opened, or not in time. If it opens later, the next calls use it. */
function openStore(): Promise<Store | undefined> {
  takeStore ??= beginOpening();
  return takeStore();
}

/** After a failure, the next access retries. */
function beginOpening(): () => Promise<Store | undefined> {
  // Without https, browsers have no `crypto.subtle`, and nothing may be stored unencrypted.
  if (!globalThis.crypto.subtle) return async () => undefined;
  let timer: ReturnType<typeof setTimeout>;
  const limit = new Promise<undefined>((resolve) => {
    timer = setTimeout(() => resolve(undefined), openTimeoutMs);
  });
  const store = open()
    .catch((error) => {
      console.debug('stored values out of reach:', error);
      takeStore = undefined;
      return undefined;
    })
    .finally(() => clearTimeout(timer));
  return () => Promise.race([store, limit]);
}

async function open(): Promise<Store> {
  const database = await openAtLeast<Schema>('peltra', 1, {
    upgrade(created) {
      created.createObjectStore('entries');
      created.createObjectStore('keys');
    },
    // Close the database, so that another tab can upgrade it without waiting for this one.
    blocking(_current, _wanted, event) {
      (event.target as IDBDatabase).close();
      takeStore = undefined;
    },
    terminated: () => {
      takeStore = undefined;
    },
  });
  try {
    return { database, sealingKey: await takeSealingKey(database) };
  } catch (error) {
    database.close();
    throw error;
  }
}

async function seal(store: Store, box: string, key: string, value: Uint8Array<ArrayBuffer>) {
  return sealBytes(store.sealingKey, placeOf(box, key), value);
}

/** A value that can't be decrypted counts as absent. */
async function unseal(store: Store, box: string, key: string, bytes: Uint8Array) {
  const value = await unsealBytes(store.sealingKey, placeOf(box, key), bytes);
  if (!value) console.debug('stored value not readable:', box, key);
  return value;
}

const placeOf = (box: string, key: string) => `${box}\n${key}`;

/**
 * Values that couldn't be stored, by box and key. They are kept in memory until the page is closed, and override stored
 * ones. `undefined` means removed.
 */
const unstoredEntries = new Map<string, Map<string, Uint8Array | undefined>>();

function takeUnstored(box: string): Map<string, Uint8Array | undefined> {
  const taken = unstoredEntries.get(box) ?? new Map<string, Uint8Array | undefined>();
  unstoredEntries.set(box, taken);
  return taken;
}

let lastWrite: Promise<unknown> = Promise.resolve();

/** Runs the writes in the order of the calls. Resolves when the value is on the disk, or in memory as a fallback. */
function enqueueWrite<T>(write: (store: Store | undefined) => Promise<T>): Promise<T> {
  const done = lastWrite.then(async () => write(await openStore()));
  lastWrite = done.catch(() => {});
  return done;
}

type Entries = IDBPObjectStore<Schema, ['entries'], 'entries', 'readwrite'>;

/** Returns false when the write fails. */
async function change(
  store: Store | undefined,
  apply: (entries: Entries) => Promise<unknown>,
): Promise<boolean> {
  if (!store) return false;
  try {
    const transaction = store.database.transaction('entries', 'readwrite', strict);
    await Promise.all([apply(transaction.store), transaction.done]);
    return true;
  } catch (error) {
    console.debug('not stored:', error);
    return false;
  }
}

export function writeEntry(
  box: string,
  key: string,
  value: Uint8Array<ArrayBuffer>,
): Promise<void> {
  return enqueueWrite(async (store) => {
    const sealed = store && (await seal(store, box, key, value));
    if (sealed && (await change(store, (entries) => entries.put(sealed, [box, key])))) {
      takeUnstored(box).delete(key);
      return;
    }
    takeUnstored(box).set(key, value);
    // The old value must not be there at the next start, such as a choice that was withdrawn.
    await change(store, (entries) => entries.delete([box, key]));
  });
}

export async function deleteEntry(box: string, key: string): Promise<void> {
  await deleteEntryIf(box, key, () => true);
}

/**
 * Deletes the value only if `isMeant` accepts it, otherwise returns false. A transaction can't wait for the decryption,
 * so it checks that the value is still the one that was accepted: another tab may have written meanwhile.
 */
export function deleteEntryIf(
  box: string,
  key: string,
  isMeant: (value: Uint8Array) => boolean,
): Promise<boolean> {
  return enqueueWrite(async (store) => {
    for (;;) {
      const judged = await readSealed(store, box, key);
      const value = store && judged && (await unseal(store, box, key, judged));
      if (value && !isMeant(value)) return false;
      let isUnchanged = true;
      const isDone = await change(store, async (entries) => {
        isUnchanged = String(await entries.get([box, key])) === String(judged);
        if (isUnchanged) await entries.delete([box, key]);
      });
      if (!isUnchanged) continue;
      if (isDone) takeUnstored(box).delete(key);
      else takeUnstored(box).set(key, undefined);
      return true;
    }
  });
}

const rangeOf = (box: string) => IDBKeyRange.bound([box], [box, []]);

export function deleteBox(box: string): Promise<void> {
  return enqueueWrite(async (store) => {
    unstoredEntries.delete(box);
    await change(store, (entries) => entries.delete(rangeOf(box)));
  });
}

async function readSealed(store: Store | undefined, box: string, key: string) {
  return store?.database.get('entries', [box, key]).catch(reportUnreadable);
}

/** Stored values that can't be read count as absent. */
function reportUnreadable(error: unknown): undefined {
  console.debug('stored values not readable:', error);
}

export async function readEntry(box: string, key: string): Promise<Uint8Array | undefined> {
  await lastWrite;
  const unstored = takeUnstored(box);
  if (unstored.has(key)) return unstored.get(key);
  const store = await openStore();
  const sealed = await readSealed(store, box, key);
  return store && sealed && unseal(store, box, key, sealed);
}

export async function readBox(box: string): Promise<Map<string, Uint8Array>> {
  await lastWrite;
  const store = await openStore();
  const values = store && (await readStoredBox(store, box).catch(reportUnreadable));
  const entries = new Map(values);
  for (const [key, value] of takeUnstored(box)) {
    if (value) entries.set(key, value);
    else entries.delete(key);
  }
  return entries;
}

async function readStoredBox(
  store: Store,
  box: string,
): Promise<(readonly [string, Uint8Array])[]> {
  const transaction = store.database.transaction('entries');
  const [places, values] = await Promise.all([
    transaction.store.getAllKeys(rangeOf(box)),
    transaction.store.getAll(rangeOf(box)),
  ]);
  const opened = await Promise.all(
    places.map(async ([, key], index) => {
      const value = await unseal(store, box, key, values[index] ?? new Uint8Array());
      return value ? [[key, value] as const] : [];
    }),
  );
  return opened.flat();
}
