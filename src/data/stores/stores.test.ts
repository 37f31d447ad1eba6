/*
 * Tests the persistent stores, from the bytes of single values up to sessions shared by tabs and
 * boxes of different users. They run on an IndexedDB in memory, which the first import installs.
 * The configuration is read anew before each test, but no hook empties the stores, so entries stay
 * for later tests. Where a test needs a second tab or a restart, it loads the modules again and
 * keeps the stores.
 */
import 'fake-indexeddb/auto';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { readBox, readEntry, writeEntry } from '#/platform/storage/entryStore';
import {
  decodeRecord,
  encodeRecord,
  envConfigKind,
  getAuthConfig,
  getEnvConfig,
  openConfigDatabase,
  profileConfigKind,
} from './configDatabase';
import { KeyValueCache } from './keyValueCache';
import { decodeValue, encodeValue, type StoredValue } from './valueBytes';

// Also drops the records in memory, so that unsaved fields of one test don't reach the next.
beforeEach(openConfigDatabase);
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
});

/** Another tab, or the next start: nothing is shared but the stores. */
async function startAnew() {
  // The next import then runs the module again, with empty maps of its own.
  vi.resetModules();
  return import('./configDatabase');
}

// The first byte tells the kind. 1 and 0.5 differ in it, though both go on as doubles with the
// lowest byte first. A list of texts (9) leaves out the kinds of its items, while a mixed list
// (10) has one before each item.
test.each<[StoredValue, number[]]>([
  [null, [0]],
  [1, [1, 0, 0, 0, 0, 0, 0, 0xf0, 0x3f]],
  [0.5, [2, 0, 0, 0, 0, 0, 0, 0xe0, 0x3f]],
  [true, [3, 1]],
  ['好', [4, 3, 0, 0, 0, 0xe5, 0xa5, 0xbd]],
  [
    ['a', ''],
    [9, 2, 0, 0, 0, 1, 0, 0, 0, 97, 0, 0, 0, 0],
  ],
  [
    [1, 'a'],
    [10, 2, 0, 0, 0, 1, 0, 0, 0, 0, 0, 0, 0xf0, 0x3f, 4, 1, 0, 0, 0, 97],
  ],
  [{ a: null }, [11, 1, 0, 0, 0, 4, 1, 0, 0, 0, 97, 0]],
  [new Date(0), [18, 0, 0, 0, 0, 0, 0, 0, 0, 0]],
])('stores %j as bytes that any build reads', (value, bytes) => {
  expect([...encodeValue(value)]).toEqual(bytes);
  expect(decodeValue(new Uint8Array(bytes))).toEqual(value);
});

test('encodes the fields of a record by index', () => {
  const bytes = encodeRecord(envConfigKind, { envName: 'debug' });
  // 33 is 32 plus the type id 1. Then come one field, its index 0, the kind 4 for a text and the
  // length 5.
  expect([...bytes]).toEqual([33, 1, 0, 4, 5, 0, 0, 0, ...new TextEncoder().encode('debug')]);

  const profile = { ...profileConfigKind.defaults, followerCount: 3, tagsJson: '["徒步"]' };
  expect(decodeRecord(profileConfigKind, encodeRecord(profileConfigKind, profile))).toEqual(
    profile,
  );
});

// The second byte is the number of fields. The null at index 0 gives way to the default, and index
// 9 matches no field of this kind.
test.each([
  ['no fields', [33, 0]],
  ['null for a text', [33, 1, 0, 0]],
  ['a field of a newer version', [33, 1, 9, 3, 1]],
])('a record with %s reads with its defaults', (_, bytes) => {
  expect(decodeRecord(envConfigKind, new Uint8Array(bytes))).toEqual({ envName: 'release' });
});

test('refuses a truncated record', () => {
  // The text still claims five bytes, but only four are left.
  const bytes = encodeRecord(envConfigKind, { envName: 'debug' }).slice(0, -1);
  expect(() => decodeRecord(envConfigKind, bytes)).toThrow('Not enough bytes available.');
});

test('keeps a session for each environment', async () => {
  const auth = getAuthConfig();
  auth.token = 't1';
  await auth.save();
  // Changes the key under which the session is looked up, from CONFIG_AUTH_release to
  // CONFIG_AUTH_debug, where nothing is stored.
  getEnvConfig().envName = 'debug';
  await getEnvConfig().save();

  await openConfigDatabase();
  expect(getAuthConfig().token).toBe('');
  // Back to "release", which the later tests count on too.
  await getEnvConfig().reset();

  await openConfigDatabase();
  expect(getAuthConfig().token).toBe('t1');
});

test('a damaged record counts as absent', async () => {
  // The tag 34 is right, but of the two promised fields only the first index is there.
  await writeEntry('ConfigDB', 'CONFIG_AUTH_release', new Uint8Array([34, 2, 0]));
  await openConfigDatabase();
  expect(getAuthConfig().token).toBe('');
});

test('stores all values encrypted', async () => {
  await writeEntry('box', 'key', new TextEncoder().encode('a secret token'));
  const database = await new Promise<IDBDatabase>((resolve) => {
    const opening = indexedDB.open('peltra');
    opening.onsuccess = () => resolve(opening.result);
  });
  const bytes = await new Promise<Uint8Array>((resolve) => {
    const reading = database.transaction('entries').objectStore('entries').get(['box', 'key']);
    reading.onsuccess = () => resolve(reading.result);
  });
  // A connection left open could block the test below that upgrades this database.
  database.close();
  expect(new TextDecoder().decode(bytes)).not.toContain('secret');
  expect(new TextDecoder().decode(await readEntry('box', 'key'))).toBe('a secret token');
});

test('keeps the session in memory only when the browser has no cryptography', async () => {
  // Whatever the store holds by now; the last line expects it unchanged.
  const { token } = getAuthConfig();
  vi.stubGlobal('crypto', {});
  const page = await startAnew();
  await page.openConfigDatabase();
  page.getAuthConfig().token = 'of this page';
  await page.getAuthConfig().save();
  // Clears the records, so the token below must come from the memory of the entry store.
  await page.openConfigDatabase();
  expect(page.getAuthConfig().token).toBe('of this page');

  vi.unstubAllGlobals();
  const nextStart = await startAnew();
  await nextStart.openConfigDatabase();
  expect(nextStart.getAuthConfig().token).toBe(token);
});

const refuse = () => {
  throw new DOMException('The quota has been exceeded.', 'QuotaExceededError');
};

// The bare object of the last case never fires an event, so the opening neither succeeds nor
// fails.
test.each([
  ['has no room for its first value', () => vi.spyOn(IDBObjectStore.prototype, 'put'), refuse],
  ['refuses to open its database', () => vi.spyOn(IDBFactory.prototype, 'open'), refuse],
  ['never opens its database', () => vi.spyOn(IDBFactory.prototype, 'open'), () => ({})],
])('starts on a phone that %s', async (_, watch, misbehave) => {
  // A new factory has no databases, unlike the one that the tests above have filled.
  vi.stubGlobal('indexedDB', new IDBFactory());
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  watch().mockImplementation(misbehave as never);
  const { openConfigDatabase, getAuthConfig } = await startAnew();
  // Not awaited at once: when the database never answers, only the faked clock below can let a
  // time limit run out.
  const opening = openConfigDatabase();
  await vi.advanceTimersByTimeAsync(8000);
  await opening;
  getAuthConfig().token = 't1';
  await getAuthConfig().save();
  await openConfigDatabase();
  expect(getAuthConfig().token).toBe('t1');
});

test('keeps a session that another tab has saved meanwhile', async () => {
  const auth = getAuthConfig();
  auth.token = 't1';
  await auth.save();
  const otherTab = await startAnew();
  await otherTab.openConfigDatabase();
  const isMine = ({ token }: { token: string }) => token === 't1';

  // The other one saves after this one has looked.
  const decrypt = vi.spyOn(crypto.subtle, 'decrypt').mockImplementationOnce(async (...args) => {
    decrypt.mockRestore();
    otherTab.getAuthConfig().token = 't2';
    await otherTab.getAuthConfig().save();
    // Decrypts the bytes from before the other save, so `isMine` sees 't1' and agrees. The
    // deletion must still notice that the entry has changed.
    return new Uint8Array(await crypto.subtle.decrypt(...args)).buffer;
  });
  expect(await auth.resetIf(isMine)).toBe(false);
  // `resetIf` has emptied the fields in this tab even though it deleted nothing, so they are read
  // again.
  await openConfigDatabase();
  expect(getAuthConfig().token).toBe('t2');
  expect(await getAuthConfig().resetIf(({ token }) => token === 't2')).toBe(true);
  await openConfigDatabase();
  expect(getAuthConfig().token).toBe('');
});

test('keeps a value in memory and deletes the old one when the phone is full', async () => {
  const before = new Uint8Array([1]);
  const after = new Uint8Array([2]);
  await writeEntry('box', 'key', before);
  // Only `put` fails; deleting still works, as the end of the test needs.
  const put = vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementation(() => {
    throw new DOMException('The quota has been exceeded.', 'QuotaExceededError');
  });
  await writeEntry('box', 'key', after);
  put.mockRestore();
  expect(await readEntry('box', 'key')).toEqual(after);
  expect((await readBox('box')).get('key')).toEqual(after);

  vi.resetModules();
  const nextStart = await import('#/platform/storage/entryStore');
  // The old value 1 must not come back after a restart, when the newer 2 is lost with the memory.
  expect(await nextStart.readEntry('box', 'key')).toBeUndefined();
});

test('lets another tab upgrade the database without a wait, and goes on, also at the next start', async () => {
  await writeEntry('box', 'key', new Uint8Array([1]));
  await new Promise<void>((resolve, reject) => {
    const upgrade = indexedDB.open('peltra', 2);
    // Fires if a connection of this page stays open in spite of the request to upgrade.
    upgrade.onblocked = () => reject(new Error('blocked'));
    upgrade.onsuccess = () => {
      upgrade.result.close();
      resolve();
    };
  });
  expect(await readEntry('box', 'key')).toEqual(new Uint8Array([1]));

  vi.resetModules();
  const nextStart = await import('#/platform/storage/entryStore');
  expect(await nextStart.readEntry('box', 'key')).toEqual(new Uint8Array([1]));
});

test('keeps the entries of each user apart', async () => {
  const cache = new KeyValueCache();
  await cache.openKeyValueBox('u1');
  await cache.putKeyValue('tags', ['跑步']);
  await cache.putKeyValue('nothing', undefined);
  // Bound to the box of 'u1' as it is open now. Closing marks that box as closed, and opening one
  // later makes a new object, so this handle stays closed for good.
  const { box } = cache;
  await cache.closeKeyValueBox();

  await expect(cache.putKeyValue('tags', [])).rejects.toThrow('Box has already been closed.');
  expect(await cache.removeKeyValue('tags')).toBe(false);

  await cache.openKeyValueBox('u2');
  // Dropped without an error, whereas the cache itself throws when its box is closed.
  await box.putKeyValue('tags', ['late']);
  expect(await cache.readKeyValueStringList('tags')).toBeUndefined();

  await cache.openKeyValueBox('u1');
  expect(await cache.readKeyValueStringList('tags')).toEqual(['跑步']);
  // An undefined value was stored as an empty text.
  expect(await cache.getKeyValue('nothing')).toBe('');
});
