import sqlite3InitModule from '@sqlite.org/sqlite-wasm';
import { openFileStream } from '../files/openFileStream';
import { openPictureFolder, removePicture } from './pictureFolder';
import { PictureIndex } from './pictureIndex';

const maxCacheBytes = 200 * 1024 * 1024;

const seenPictures = new ReadableStream<string[]>({
  start(controller) {
    addEventListener('message', ({ data }: MessageEvent<string[]>) => controller.enqueue(data));
  },
});

// Only one tab can open the index. Pictures of other tabs wait until they get the lock.
navigator.locks
  .request('picture index', async () => {
    const keeper = await PictureKeeper.open();
    await seenPictures.pipeTo(new WritableStream({ write: (batch) => keeper.keep(batch) }));
  })
  .catch(reportError);

/** Stores each picture as a file that is named by its URL, so that the service worker finds it without the index. */
class PictureKeeper {
  private constructor(
    private readonly folder: FileSystemDirectoryHandle,
    private readonly index: PictureIndex,
  ) {}

  static async open(): Promise<PictureKeeper> {
    const folder = await openPictureFolder();
    // SQLite warns about missing features of other storage types.
    Object.assign(globalThis, { sqlite3ApiConfig: { warn: console.debug, error: console.debug } });
    const sqlite3 = await sqlite3InitModule();
    const { OpfsSAHPoolDb } = await sqlite3.installOpfsSAHPoolVfs({ directory: 'picture-index' });
    const index = new PictureIndex(new OpfsSAHPoolDb('/pictures'));
    const keeper = new PictureKeeper(folder, index);
    // Remove incomplete files: the app may have been closed during a write.
    for await (const name of folder.keys()) {
      const address = decodeURIComponent(name);
      if (!(await keeper.isWhole(address))) await removePicture(folder, address);
    }
    return keeper;
  }

  async keep(addresses: string[]): Promise<void> {
    for (const address of addresses) {
      if (await this.isWhole(address)) this.index.markUsed(address, Date.now());
      else await this.add(address).catch((error) => console.debug('not kept:', address, error));
    }
    for (const address of this.index.shrinkTo(maxCacheBytes)) {
      await removePicture(this.folder, address);
    }
  }

  private async isWhole(address: string): Promise<boolean> {
    try {
      const entry = await this.folder.getFileHandle(encodeURIComponent(address));
      return this.index.has(address, (await entry.getFile()).size);
    } catch {
      return false;
    }
  }

  private async add(address: string): Promise<void> {
    // The browser has just shown the picture, so its HTTP cache still has it.
    const response = await fetch(address, { cache: 'force-cache' });
    if (!response.ok || !response.body || mayChange(response)) return;
    const file = await this.folder.getFileHandle(encodeURIComponent(address), { create: true });
    await response.body.pipeTo(await openFileStream(file));
    this.index.add(address, (await file.getFile()).size, Date.now());
  }
}

/** A cached picture is never downloaded again, so pictures that may change aren't cached. */
function mayChange({ headers }: Response): boolean {
  return /no-store|no-cache|max-age=0/.test(headers.get('Cache-Control') ?? '');
}
