/*
 * Tests the splash ads from the request to the cache. The real download and cache code runs
 * against a fake IndexedDB, a map in place of the app's files and a stubbed `fetch` that plays
 * both the backend and the ad host. `files` and the user's box outlive a test, so the clean-up
 * after each one has to empty them.
 */
import 'fake-indexeddb/auto';
import { create, fromBinary, toBinary } from '@bufbuild/protobuf';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { requestContext } from '#/data/requestContext';
import { userKeyValueCache } from '#/data/stores/keyValueCache';
import { GetSplashRequestSchema, GetSplashResponseSchema } from '#/proto/gen/ad_pb';
import { pickSplashAd, type SplashAd } from './splashAd';
import { clearCachedSplashAds, preloadSplashAd, refreshSplashAds } from './splashAdCache';

/**
 * `vi.mock` is moved above the imports, so the map that its factory uses must be hoisted, too.
 */
const { files } = vi.hoisted(() => ({ files: new Map<string, Blob>() }));
vi.mock('#/platform/files/appFiles', () => ({
  readAppFile: async (name: string) => files.get(name),
  writeAppFile: async (name: string, file: Blob) => files.set(name, file),
  deleteAppFiles: async (isUnneeded: (name: string) => boolean) => {
    for (const name of files.keys()) if (isUnneeded(name)) files.delete(name);
  },
}));

const updatedAt = 1_700_000_000n;
/** The `lastUpdateTime` of each request. */
let askedSince: bigint[];
let missingFile: string | undefined;

beforeEach(async () => {
  askedSince = [];
  missingFile = undefined;
  // `Date` stays real. Skipping the download delay therefore doesn't bring the ads closer to their
  // end time.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  vi.stubGlobal('fetch', async (url: string, { body }: RequestInit) => {
    // Requests other than `GetSplash` are downloads of ad files.
    if (!url.endsWith('GetSplash'))
      return new Response('', { status: url === missingFile ? 404 : 200 });
    const { lastUpdateTime } = fromBinary(GetSplashRequestSchema, body as Uint8Array);
    // -1 marks a request without a time, which differs from a time of 0.
    const since = lastUpdateTime?.seconds ?? -1n;
    askedSince.push(since);
    // A first request with 0 gets `updated: true`, one that repeats `updatedAt` gets false. The
    // ads have no start time, which is stored as 0, so they are valid at once.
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
  // Comes first, while the box is open. It also aborts a download that is still running and
  // empties `files` through the mock.
  await clearCachedSplashAds();
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/** Modules that are imported at first use may take long on a busy machine. */
const importTimeoutMs = 4000;
const passDownloadDelay = () => vi.advanceTimersByTimeAsync(10_000);
const readLastSync = () => userKeyValueCache.getKeyValue('adLastSyncTime');

// Both limits are exclusive: at 100, `100 < 100` fails for "b", and at 200 its end fails likewise.
// At most one ad is valid at a time, so the random choice can't change the result.
test.each([
  [99, undefined],
  [100, undefined],
  [150, 'b'],
  [200, undefined],
])('selects the ad that is valid at %i seconds: %s', (now, id) => {
  const ads = [
    { id: 'a', startTime: 10, endTime: 20 },
    { id: 'b', startTime: 100, endTime: 200 },
    { id: 'c', startTime: 300, endTime: 400 },
  ] as SplashAd[];
  expect(pickSplashAd(ads, now)?.id).toBe(id);
});

test('shows the downloaded ads when a file is missing, and retries the update', async () => {
  missingFile = 'https://ads.test/lake';
  refreshSplashAds();
  await vi.waitFor(async () => {
    // Repeated in each attempt, since the timer may not exist until the download code has been
    // imported.
    await passDownloadDelay();
    expect((await preloadSplashAd())?.id).toBe('hills');
  }, importTimeoutMs);
  // The sync time stays unset after an incomplete download, so the next request asks from 0 again.
  expect(await readLastSync()).toBeUndefined();

  missingFile = undefined;
  refreshSplashAds();
  await vi.waitFor(async () => {
    await passDownloadDelay();
    expect(await readLastSync()).toBe(Number(updatedAt));
  }, importTimeoutMs);
  // Both files are there now: "hills" from the first attempt and "lake" from the second.
  expect(files.size).toBe(2);

  refreshSplashAds();
  // The two requests before the complete download asked from 0, the third sends the stored time.
  await vi.waitFor(() => expect(askedSince).toEqual([0n, 0n, updatedAt]), importTimeoutMs);
});

test('stores no ads after a log-out during the download', async () => {
  refreshSplashAds();
  // Waits for the request, so that the log-out falls between it and the storing of the ads.
  await vi.waitFor(() => expect(askedSince).toHaveLength(1), importTimeoutMs);
  await clearCachedSplashAds();
  await userKeyValueCache.closeKeyValueBox();
  await userKeyValueCache.openKeyValueBox('u2');
  // Gives an aborted download the time to finish. Nothing may reach the files or the box of the
  // next user, "u2".
  await passDownloadDelay();
  expect(files.size).toBe(0);
  expect(await preloadSplashAd()).toBeUndefined();
  expect(await readLastSync()).toBeUndefined();
});
