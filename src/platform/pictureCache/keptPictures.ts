import { fetchIntoFile } from '../files/fetchIntoFile';

/*
 * Pictures that must be there offline, such as those of a downloaded route. The service worker finds them like cached
 * ones, but neither low space nor a log-out deletes them. Each URL has a folder with one file for each holder, so a
 * picture stays until its last holder has released it.
 */

const downloadsAtOnce = 4;

async function openFolder(): Promise<FileSystemDirectoryHandle> {
  const root = await navigator.storage.getDirectory();
  return root.getDirectoryHandle('kept-pictures', { create: true });
}

/**
 * Downloads all of the pictures or none. Returns a function that undoes it, but keeps pictures that were there before.
 */
export async function keepPictures(
  holder: string,
  addresses: readonly string[],
): Promise<() => Promise<void>> {
  const folder = await openFolder();
  const added: string[] = [];
  const failure = new AbortController();
  const waiting = new Set(addresses).values();
  const takeBack = async () => {
    await Promise.all(added.map((address) => letGo(folder, encodeURIComponent(address), holder)));
  };

  async function keepNext() {
    for (const address of waiting) {
      failure.signal.throwIfAborted();
      if (await isKept(folder, address, holder)) continue;
      added.push(address);
      await keep(folder, address, holder, failure.signal);
    }
  }

  const runs = Array.from({ length: downloadsAtOnce }, () =>
    keepNext().catch((error) => failure.abort(error)),
  );
  await Promise.all(runs);
  if (!failure.signal.aborted) return takeBack;
  await takeBack();
  throw failure.signal.reason;
}

/** Releases the holder's pictures, except `stillNeeded`. */
export async function releasePictures(
  holder: string,
  stillNeeded: readonly string[] = [],
): Promise<void> {
  const folder = await openFolder();
  const needed = new Set(stillNeeded.map(encodeURIComponent));
  const names: string[] = [];
  for await (const name of folder.keys()) if (!needed.has(name)) names.push(name);
  await Promise.all(names.map((name) => letGo(folder, name, holder)));
}

/** Releases all pictures of the matching holders. */
export async function releaseAllPictures(isMeant: (holder: string) => boolean): Promise<void> {
  const folder = await openFolder();
  const held: [name: string, holder: string][] = [];
  for await (const [name, place] of folder.entries()) {
    for await (const file of (place as FileSystemDirectoryHandle).keys()) {
      const holder = decodeURIComponent(file);
      if (isMeant(holder)) held.push([name, holder]);
    }
  }
  await Promise.all(held.map(([name, holder]) => letGo(folder, name, holder)));
}

async function isKept(folder: FileSystemDirectoryHandle, address: string, holder: string) {
  try {
    const place = await folder.getDirectoryHandle(encodeURIComponent(address));
    const file = await (await place.getFileHandle(encodeURIComponent(holder))).getFile();
    // An empty file was left by an app that was closed during the download.
    return file.size > 0;
  } catch {
    return false;
  }
}

async function keep(
  folder: FileSystemDirectoryHandle,
  address: string,
  holder: string,
  signal: AbortSignal,
): Promise<void> {
  const makeFile = async () => {
    const place = await folder.getDirectoryHandle(encodeURIComponent(address), { create: true });
    return place.getFileHandle(encodeURIComponent(holder), { create: true });
  };
  const status = await fetchIntoFile(address, makeFile, signal);
  // A deleted picture isn't an error: it is missing online, too.
  if (![200, 404, 410].includes(status)) throw new Error(`${status}: ${address}`);
}

async function letGo(folder: FileSystemDirectoryHandle, name: string, holder: string) {
  try {
    const place = await folder.getDirectoryHandle(name);
    await place.removeEntry(encodeURIComponent(holder));
    await folder.removeEntry(name);
  } catch {
    // The holder doesn't keep this picture, or another holder still does.
  }
}
