import { Lock } from '#/data/lock';
import { type KeyValueBox, userKeyValueCache } from '#/data/stores/keyValueCache';
import { deleteAppFiles, readAppFile, writeAppFile } from '#/platform/files/appFiles';
import { isSplashAdFile, pickSplashAd, type SplashAd } from './splashAd';

const adsKey = 'adUrlsList';
const hasAdKey = 'hasAd';
const lastSyncKey = 'adLastSyncTime';

/** Keeping new ads and removing them at logout must not mix their steps. */
const lock = new Lock();
let sync = new AbortController();

/**
 * Runs at every login, behind the first screen. The code of the download is loaded apart, since the
 * log-in page does without it.
 */
export function refreshSplashAds(): void {
  sync.abort();
  sync = new AbortController();
  const { signal } = sync;
  const { box } = userKeyValueCache;
  import('./syncSplashAds')
    .then(({ syncSplashAds }) => syncSplashAds(box, signal))
    .catch((error) => console.debug('splash ads not refreshed:', error));
}

/** For the end of a session, while its box is still open. */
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
  /** Absent when the phone has it already. */
  file: Blob | undefined;
}

/** The new ads take the place of the old ones only once they are all on the phone. */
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

/** What the splash page shows, with its file ready to be drawn. */
export interface PreloadedSplashAd extends SplashAd {
  file: Blob;
}

export async function preloadSplashAd(): Promise<PreloadedSplashAd | undefined> {
  const texts = await userKeyValueCache.readKeyValueStringList(adsKey);
  const ads = (texts ?? []).map((text) => JSON.parse(text) as SplashAd);
  const ad = pickSplashAd(ads, Date.now() / 1000);
  const file = ad && (await readAppFile(ad.fileName));
  // Browsers know a drawing only by its type, which the file's name doesn't tell.
  return file && { ...ad, file: file.slice(0, file.size, ad.contentType) };
}
