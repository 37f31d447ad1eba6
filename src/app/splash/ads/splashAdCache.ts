import { Lock } from '#/data/lock';
import { type KeyValueBox, userKeyValueCache } from '#/data/stores/keyValueCache';
import { deleteAppFiles, readAppFile, writeAppFile } from '#/platform/files/appFiles';
import { isSplashAdFile, pickSplashAd, type SplashAd } from './splashAd';

const adsKey = 'adUrlsList';
const hasAdKey = 'hasAd';
const lastSyncKey = 'adLastSyncTime';

/** Storing new ads must not overlap with deleting them at the log-out. */
const lock = new Lock();
let sync = new AbortController();

/** Call after each log-in. The code of the download is imported at first use, since the log-in page doesn't need it. */
export function refreshSplashAds(): void {
  sync.abort();
  sync = new AbortController();
  const { signal } = sync;
  const { box } = userKeyValueCache;
  import('./syncSplashAds')
    .then(({ syncSplashAds }) => syncSplashAds(box, signal))
    .catch((error) => console.debug('splash ads not refreshed:', error));
}

/** Call at the log-out, while the user's box is open. */
export async function clearCachedSplashAds(): Promise<void> {
  sync.abort();
  const { box } = userKeyValueCache;
  await lock.run(async () => {
    for (const key of [adsKey, hasAdKey, lastSyncKey]) await box.removeKeyValue(key);
    await deleteAppFiles(isSplashAdFile);
  });
}

export interface SplashAdDownload {
  ad: SplashAd;
  /** Undefined if the file is already stored. */
  file: Blob | undefined;
}

/** Replaces the old ads. Call it when all new ones are downloaded. */
export async function replaceCachedSplashAds(
  downloads: readonly SplashAdDownload[],
  box: KeyValueBox,
  signal: AbortSignal,
): Promise<void> {
  await lock.run(async () => {
    signal.throwIfAborted();
    for (const { ad, file } of downloads) if (file) await writeAppFile(ad.fileName, file);
    const ads = downloads.map(({ ad }) => ad);
    await box.putKeyValue(hasAdKey, true);
    await box.putKeyValue(
      adsKey,
      ads.map((ad) => JSON.stringify(ad)),
    );
    const names = new Set(ads.map(({ fileName }) => fileName));
    await deleteAppFiles((name) => isSplashAdFile(name) && !names.has(name));
  });
}

export async function readAdLastSyncTime(box: KeyValueBox): Promise<number> {
  return Number((await box.getKeyValue(lastSyncKey)) ?? 0);
}

export async function storeAdLastSyncTime(seconds: number, box: KeyValueBox): Promise<void> {
  await box.putKeyValue(lastSyncKey, seconds);
}

/** The ad for the splash page, with its file. */
export interface PreloadedSplashAd extends SplashAd {
  file: Blob;
}

export async function preloadSplashAd(): Promise<PreloadedSplashAd | undefined> {
  const texts = await userKeyValueCache.readKeyValueStringList(adsKey);
  const ads = (texts ?? []).map((text) => JSON.parse(text) as SplashAd);
  const ad = pickSplashAd(ads, Date.now() / 1000);
  const file = ad && (await readAppFile(ad.fileName));
  // Browsers show an SVG file only with the right type, and the file name doesn't tell it.
  return file && { ...ad, file: file.slice(0, file.size, ad.contentType) };
}
