/*
 * Runs loadPetConfig against a fake IndexedDB and a stubbed fetch, whose answer follows `element`
 * and whose requests `calls` counts. Each start() loads fresh modules while the database stays, so
 * the single test passes through first launch, restart and expiry, and its phases depend on their
 * order.
 */
import 'fake-indexeddb/auto';
import { create, toBinary } from '@bufbuild/protobuf';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { readBox } from '#/platform/storage/entryStore';
import { GetConfigResponseSchema } from '#/proto/gen/together_pb';

/** The name of the first element in the backend's answer. Undefined while the backend can't be reached. */
let element: string | undefined;
let calls: number;

beforeEach(() => {
  calls = 0;
  vi.stubGlobal('fetch', async () => {
    calls += 1;
    if (!element) throw new TypeError('Failed to fetch');
    const answer = create(GetConfigResponseSchema, {
      petConfig: { elements: [{ name: element }] },
    });
    return new Response(toBinary(GetConfigResponseSchema, answer) as BodyInit);
  });
});

afterEach(() => {
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

/** Simulates a restart of the app: only the stores remain. */
async function start() {
  vi.resetModules();
  const { openConfigDatabase } = await import('#/data/stores/configDatabase');
  const { requestContext } = await import('#/data/requestContext');
  await openConfigDatabase();
  requestContext.initRequestContext('http://peltra.test/api/');
  const { loadPetConfig } = await import('./togetherConfig');
  return async () => (await loadPetConfig()).elements[0]?.name;
}

it('uses the built-in configuration, then the stored one, and reloads it once an hour', async () => {
  element = undefined;
  const read = await start();
  expect(await read()).toBe('草');

  element = '雷';
  expect(await Promise.all([read(), read()])).toEqual(['雷', '雷']);
  // The loader doesn't await its save, so the restart below has to wait until the entry is stored.
  await vi.waitFor(async () => expect((await readBox('ConfigDB')).size).toBe(1));

  element = '冰';
  const readLater = await start();
  calls = 0;
  expect(await readLater()).toBe('雷');
  await vi.waitFor(async () => expect(await readLater()).toBe('冰'));
  expect(calls).toBe(1);

  // Only Date is faked. Real timers keep running, which the polling below relies on. The stored
  // copy is returned at once, so the count reveals the new request.
  vi.useFakeTimers({ now: Date.now() + 3_600_000, toFake: ['Date'] });
  await readLater();
  await vi.waitFor(() => expect(calls).toBe(2));
});
