import { openPictureFolder, removePicture } from './pictureFolder';

/** Pictures are cached after at least this time without a new one, so as not to slow down a page that loads. */
const quietTimeMs = 2000;

const seen = new Set<string>();
let keeper: Worker | undefined;

/**
 * Caches the pictures that were shown, for use without a network. The worker stores them as files, which the service
 * worker serves. So the browser still loads, sizes and releases pictures by itself, and a broken cache only means a
 * download.
 */
export function keepSeenPictures(): void {
  let isQuiet: boolean;

  function startKeeper(): Worker {
    const started = new Worker(new URL('./pictureKeeper.ts', import.meta.url), { type: 'module' });
    // It can't load without a network, for example. The next pictures start a new one.
    started.onerror = (event) => {
      event.preventDefault();
      console.debug('pictures are not kept:', event.message);
      started.terminate();
      keeper = undefined;
    };
    return started;
  }

  function handOver() {
    const pictures = [...seen].filter(isFromBackend);
    seen.clear();
    if (pictures.length === 0) return;
    keeper ??= startKeeper();
    keeper.postMessage(pictures);
  }

  function waitForQuiet() {
    isQuiet = true;
    setTimeout(() => (isQuiet ? handOver() : waitForQuiet()), quietTimeMs);
  }

  /** Does almost nothing: a list that scrolls shows many pictures. */
  function notice({ target }: Event) {
    if (!(target instanceof HTMLImageElement)) return;
    if (seen.size === 0) waitForQuiet();
    else isQuiet = false;
    seen.add(target.currentSrc);
  }

  // These events don't bubble, so listen in the capture phase.
  document.addEventListener('load', notice, { capture: true });
  document.addEventListener('error', dropBrokenPicture, { capture: true });
}

/** The cached file may be damaged: delete it, so that the next attempt uses the network. */
async function dropBrokenPicture({ target }: Event): Promise<void> {
  if (!(target instanceof HTMLImageElement) || !isFromBackend(target.currentSrc)) return;
  const address = target.currentSrc;
  try {
    await removePicture(await openPictureFolder(), address);
  } catch (error) {
    console.debug('no pictures are kept:', error);
  }
}

/** Call at log-out: the next user must not find the pictures of this one. */
export async function forgetSeenPictures(): Promise<void> {
  seen.clear();
  // The next pictures start a new worker, which creates a new index.
  keeper?.terminate();
  keeper = undefined;
  const root = await navigator.storage.getDirectory();
  const folder = await openPictureFolder();
  const names: string[] = [];
  for await (const name of folder.keys()) names.push(name);
  await Promise.allSettled([
    root.removeEntry('picture-index', { recursive: true }),
    ...names.map((name) => folder.removeEntry(name)),
  ]);
}

function isFromBackend(address: string): boolean {
  return /^https?:/.test(address) && !address.startsWith(`${location.origin}/assets/`);
}
