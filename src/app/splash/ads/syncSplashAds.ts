/*
 * Refreshes the stored splash ads from the backend. The stored time goes out with the request, the
 * answer's ads are downloaded side by side after a pause, and the cache takes over those that
 * arrived. The new time is stored last, so a run that breaks off earlier asks again with the old
 * one.
 */
import { adClient } from '#/data/clients';
import type { KeyValueBox } from '#/data/stores/keyValueCache';
import { readAppFile } from '#/platform/files/appFiles';
import { type SplashAd, splashAdFromMessage } from './splashAd';
import {
  readAdLastSyncTime,
  replaceCachedSplashAds,
  type SplashAdDownload,
  storeAdLastSyncTime,
} from './splashAdCache';

/** Keeps the network free for the start of the app. */
const downloadDelayMs = 10_000;

/** Stores the time of the update only if it is complete. Otherwise the next start tries again. */
export async function syncSplashAds(box: KeyValueBox, signal: AbortSignal): Promise<void> {
  const seconds = BigInt(await readAdLastSyncTime(box));
  signal.throwIfAborted();
  const request = { lastUpdateTime: { seconds } };
  const { updated, splashes, lastUpdateTime } = await adClient().callGetSplash(request);

  if (updated && splashes.length > 0) {
    await new Promise((resolve) => setTimeout(resolve, downloadDelayMs));
    const ads = splashes.map(splashAdFromMessage);
    const downloads = await downloadSplashAds(ads, signal);
    if (downloads.length > 0) await replaceCachedSplashAds(downloads, box, signal);
    // With two of three ads downloaded, the cache already holds the two, but the old time stays,
    // so the next run asks for all three again.
    if (downloads.length < ads.length) return;
  }
  signal.throwIfAborted();
  if (lastUpdateTime) await storeAdLastSyncTime(Number(lastUpdateTime.seconds), box);
}

/** Leaves out ads whose download fails. */
async function downloadSplashAds(
  ads: readonly SplashAd[],
  signal: AbortSignal,
): Promise<SplashAdDownload[]> {
  const downloads = await Promise.allSettled(ads.map((ad) => downloadSplashAd(ad, signal)));
  return downloads.flatMap((download) => {
    if (download.status === 'fulfilled') return [download.value];
    console.debug('splash ad not downloaded:', download.reason);
    return [];
  });
}

async function downloadSplashAd(ad: SplashAd, signal: AbortSignal): Promise<SplashAdDownload> {
  if (!ad.id || !ad.url || !ad.contentType) throw new TypeError('an ad without its file');
  // An undefined `file` means that the file is already stored under this name, so nothing is
  // fetched.
  if (await readAppFile(ad.fileName)) return { ad, file: undefined };
  const response = await fetch(ad.url, { signal });
  // `fetch` also resolves for a status such as 404, whose body would otherwise be stored as the
  // ad.
  if (!response.ok) throw new Error(`status ${response.status}`);
  return { ad, file: await response.blob() };
}
