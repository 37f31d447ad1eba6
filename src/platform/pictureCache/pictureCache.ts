import { openPictureFolder, removePicture } from './pictureFolder';

/** Keeping waits until no picture has arrived for so long: it never competes with a page that loads. */
const quietTimeMs = 3000;

const seen = new Set<string>();
let keeper: Worker | undefined;

/**
 * Pictures seen once show again without the network: the service worker answers from the files that
 * the keeper has written. So the browser goes on loading, sizing and releasing pictures by itself,
 * which object addresses would leave to the pages, and a broken cache is no more than a missing file.
 */
export function keepSeenPictures(): void {
  let quietTimer: ReturnType<typeof setTimeout>;

  function startKeeper(): Worker {
    const started = new Worker(new URL('./pictureKeeper.ts', import.meta.url), { type: 'module' });
    // Without a network, for one, it can't open. The next pictures start another.
    started.onerror = (event) => {
      event.preventDefault();
      console.debug('pictures are not kept:', event.message);
      started.terminate();
      keeper = undefined;
    };
    return started;
  }

  function handOver() {
    keeper ??= startKeeper();
    keeper.postMessage([...seen]);
    seen.clear();
  }

  function notice({ target }: Event) {
    if (!(target instanceof HTMLImageElement) || !isFromBackend(target.currentSrc)) return;
    seen.add(target.currentSrc);
    clearTimeout(quietTimer);
    quietTimer = setTimeout(handOver, quietTimeMs);
  }

  // These events don't bubble, but they can be seen on their way down.
  document.addEventListener('load', notice, { capture: true });
  document.addEventListener('error', dropBrokenPicture, { capture: true });
}

/** If it came from its file, the next try gets it from the network. */
async function dropBrokenPicture({ target }: Event): Promise<void> {
  if (!(target instanceof HTMLImageElement) || !isFromBackend(target.currentSrc)) return;
  const address = target.currentSrc;
  try {
    await removePicture(await openPictureFolder(), address);
  } catch (error) {
    console.debug('no pictures are kept:', error);
  }
}

/** The next person on this phone finds nobody else's faces and albums. */
export async function forgetSeenPictures(): Promise<void> {
  seen.clear();
  // Another keeper starts with the next pictures, and makes an index of its own.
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
