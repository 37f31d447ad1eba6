import { fetchIntoFile } from '../files/fetchIntoFile';

/*
 * Pictures that the app can't do without, such as those of a downloaded route. They lie beside the seen
 * ones, where the service worker finds them too, but no shortage of space and no log-out forgets them.
 * Each address has a folder with a file for everybody who needs the picture: whoever lets go deletes
 * their own, and the others keep theirs.
 */

const downloadsAtOnce = 4;

async function openFolder(): Promise<FileSystemDirectoryHandle> {
  const root = await navigator.storage.getDirectory();
  return root.getDirectoryHandle('kept-pictures', { create: true });
}

/** Keeps all of the pictures or none, and answers how to take that back. What was kept already stays. */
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

/** Lets go of all that the holder keeps but for the named ones. */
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

/** Lets go of all that these holders keep. */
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
    // It is empty when the app was closed while the picture came.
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
  // What nobody has any more isn't shown with a network either.
  if (![200, 404, 410].includes(status)) throw new Error(`${status}: ${address}`);
}

async function letGo(folder: FileSystemDirectoryHandle, name: string, holder: string) {
  try {
    const place = await folder.getDirectoryHandle(name);
    await place.removeEntry(encodeURIComponent(holder));
    await folder.removeEntry(name);
  } catch {
    // The holder has no part in it, or somebody else needs the picture as well.
  }
}
