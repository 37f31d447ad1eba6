import sqlite3InitModule from '@sqlite.org/sqlite-wasm';
import { openFileStream } from '../files/openFileStream';
import { openPictureFolder, removePicture } from './pictureFolder';
import { PictureIndex } from './pictureIndex';

const LARGEST_SIZE = 200 * 1024 * 1024;

const seenPictures = new ReadableStream<string[]>({
  start(controller) {
    addEventListener('message', ({ data }: MessageEvent<string[]>) => controller.enqueue(data));
  },
});

// The index can be open in one tab only. What others have seen waits until it is their turn.
navigator.locks
  .request('picture index', async () => {
    const keeper = await PictureKeeper.open();
    await seenPictures.pipeTo(new WritableStream({ write: (batch) => keeper.keep(batch) }));
  })
  .catch(reportError);

/** Each picture is a file, named by its address so that the service worker finds it without the index. */
class PictureKeeper {
  private constructor(
    private readonly folder: FileSystemDirectoryHandle,
    private readonly index: PictureIndex,
  ) {}

  static async open(): Promise<PictureKeeper> {
    const folder = await openPictureFolder();
    // SQLite warns of what is missing for its other ways of storing.
    Object.assign(globalThis, { sqlite3ApiConfig: { warn: console.debug, error: console.debug } });
    const sqlite3 = await sqlite3InitModule();
    const { OpfsSAHPoolDb } = await sqlite3.installOpfsSAHPoolVfs({ directory: 'picture-index' });
    const index = new PictureIndex(new OpfsSAHPoolDb('/pictures'));
    const keeper = new PictureKeeper(folder, index);
    // The end of the app or of the battery may have interrupted the writing or removing of a file.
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
    for (const address of this.index.shrinkTo(LARGEST_SIZE)) {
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
    // The browser has just shown it and so needs no network to hand it out once more.
    const response = await fetch(address, { cache: 'force-cache' });
    if (!response.ok || !response.body || mayChange(response)) return;
    const file = await this.folder.getFileHandle(encodeURIComponent(address), { create: true });
    await response.body.pipeTo(await openFileStream(file));
    this.index.add(address, (await file.getFile()).size, Date.now());
  }
}

/** A kept picture is never asked for again: right for all but those that their server marks. */
function mayChange({ headers }: Response): boolean {
  return /no-store|no-cache|max-age=0/.test(headers.get('Cache-Control') ?? '');
}
