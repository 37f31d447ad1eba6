import 'fake-indexeddb/auto';
import { create, fromBinary, toBinary } from '@bufbuild/protobuf';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { requestContext } from '#/data/requestContext';
import { userKeyValueCache } from '#/data/stores/keyValueCache';
import { GetSplashRequestSchema, GetSplashResponseSchema } from '#/proto/gen/ad_pb';
import { pickSplashAd, type SplashAd } from './splashAd';
import { clearCachedSplashAds, preloadSplashAd, refreshSplashAds } from './splashAdCache';

const { files } = vi.hoisted(() => ({ files: new Map<string, Blob>() }));
vi.mock('#/platform/files/appFiles', () => ({
  readAppFile: async (name: string) => files.get(name),
  writeAppFile: async (name: string, file: Blob) => files.set(name, file),
  deleteAppFiles: async (isUnneeded: (name: string) => boolean) => {
    for (const name of files.keys()) if (isUnneeded(name)) files.delete(name);
  },
}));

const updatedAt = 1_700_000_000n;
/** The time that each call for ads has sent. */
let askedSince: bigint[];
let missingFile: string | undefined;

beforeEach(async () => {
  askedSince = [];
  missingFile = undefined;
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  vi.stubGlobal('fetch', async (url: string, { body }: RequestInit) => {
    if (!url.endsWith('GetSplash'))
      return new Response('', { status: url === missingFile ? 404 : 200 });
    const { lastUpdateTime } = fromBinary(GetSplashRequestSchema, body as Uint8Array);
    const since = lastUpdateTime?.seconds ?? -1n;
    askedSince.push(since);
    const message = create(GetSplashResponseSchema, {
      updated: since < updatedAt,
      lastUpdateTime: { seconds: updatedAt },
      splashes: ['lake', 'hills'].map((name) => ({
        obj: { id: name, url: `https://ads.test/${name}`, contentType: 'image/jpeg' },
        endTime: { seconds: BigInt(Math.round(Date.now() / 1000)) + 1000n },
      })),
    });
    return new Response(toBinary(GetSplashResponseSchema, message) as BodyInit);
  });
  requestContext.initRequestContext('http://peltra.test/api/');
  await userKeyValueCache.openKeyValueBox('u1');
});

afterEach(async () => {
  await clearCachedSplashAds();
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/** Code that the app loads when it needs it takes a moment on a busy machine. */
const patience = 4000;
const waitOutTheStart = () => vi.advanceTimersByTimeAsync(10_000);
const readLastSync = () => userKeyValueCache.getKeyValue('adLastSyncTime');

test.each([
  [99, undefined],
  [100, undefined],
  [150, 'b'],
  [200, undefined],
])('at %i seconds the ad to show is %s', (now, id) => {
  const ads = [
    { id: 'a', startTime: 10, endTime: 20 },
    { id: 'b', startTime: 100, endTime: 200 },
    { id: 'c', startTime: 300, endTime: 400 },
  ] as SplashAd[];
  expect(pickSplashAd(ads, now)?.id).toBe(id);
});

test('an update that lacks a file is asked for again, and shows what it has until then', async () => {
  missingFile = 'https://ads.test/lake';
  refreshSplashAds();
  await vi.waitFor(async () => {
    await waitOutTheStart();
    expect((await preloadSplashAd())?.id).toBe('hills');
  }, patience);
  expect(await readLastSync()).toBeUndefined();

  missingFile = undefined;
  refreshSplashAds();
  await vi.waitFor(async () => {
    await waitOutTheStart();
    expect(await readLastSync()).toBe(Number(updatedAt));
  }, patience);
  expect(files.size).toBe(2);

  refreshSplashAds();
  await vi.waitFor(() => expect(askedSince).toEqual([0n, 0n, updatedAt]), patience);
});

test('who logs out before the ads have come leaves none behind', async () => {
  refreshSplashAds();
  await vi.waitFor(() => expect(askedSince).toHaveLength(1), patience);
  await clearCachedSplashAds();
  await userKeyValueCache.closeKeyValueBox();
  await userKeyValueCache.openKeyValueBox('u2');
  await waitOutTheStart();
  expect(files.size).toBe(0);
  expect(await preloadSplashAd()).toBeUndefined();
  expect(await readLastSync()).toBeUndefined();
});
