import { Lock } from '#/data/lock';
import { deleteAppFiles, readAppFile, writeAppFile } from '#/platform/files/appFiles';
import { addLocalFile, getLocalFile, hasLocalFile } from '#/platform/media/localFiles';
import { generateUuid } from '#/platform/random/generateUuid';
import type { UploadedMedia } from './MediaUploadListModel';

interface KeptFile {
  storedAs: string;
  name: string;
  type: string;
  lastModified: number;
}

/** The pictures and videos of a draft, as they lie in its record. */
export interface KeptMedia {
  /** Begins the names of its files. */
  readonly id: string;
  /** Those without an object id still have to be uploaded. */
  readonly media: readonly UploadedMedia[];
  /** By the address under which the app held them. */
  readonly files: Readonly<Record<string, KeptFile>>;
}

/**
 * Keeps the pictures and videos of one draft. Those that the backend doesn't have yet lie as files on the
 * phone, which may drop the page while its owner looks for more of them.
 */
export class MediaKeeper {
  /** After `discard` nothing is kept any more. */
  isOver = false;
  private id = generateUuid();
  private readonly records = new Lock();
  /** Settles when no file is being written any more. */
  private stored: Promise<unknown> = Promise.resolve();
  private readonly files = new Map<File, KeptFile>();

  async restore({ id, media, files }: KeptMedia): Promise<readonly UploadedMedia[]> {
    this.id = id;
    const restored = await Promise.all(
      media.map(async ({ item, objectId }) => ({
        objectId,
        item: {
          ...item,
          localUri: await this.restoreFile(files[item.localUri]),
          localThumbUri: await this.restoreFile(files[item.localThumbUri]),
        },
      })),
    );
    return restored.filter(({ item, objectId }) => objectId || item.localUri);
  }

  /**
   * `writeRecord` writes the draft. Its new files are stored meanwhile, since the phone may drop the page at
   * any moment: `restore` leaves out those that weren't finished.
   */
  async keep(
    media: readonly UploadedMedia[],
    writeRecord: (kept: KeptMedia) => Promise<void>,
  ): Promise<void> {
    if (this.isOver) return;
    const files: Record<string, KeptFile> = {};
    for (const { item, objectId } of media) {
      const uris = [objectId ? '' : item.localUri, item.localThumbUri];
      for (const uri of uris.filter(hasLocalFile)) files[uri] = this.storeFile(getLocalFile(uri));
    }
    const { id, stored } = this;
    await this.records.run(async () => {
      if (!this.isOver) await writeRecord({ id, media, files });
    });
    await stored;
  }

  /** Nobody waits for a video that is still being written. */
  discard(): void {
    this.isOver = true;
    void this.stored.then(() => deleteKeptFiles([this.id]));
  }

  private storeFile(file: File): KeptFile {
    const known = this.files.get(file);
    if (known) return known;
    const { name, type, lastModified } = file;
    const storedAs = `${filePrefix(this.id)}${generateUuid()}`;
    const kept = { storedAs, name, type, lastModified };
    this.files.set(file, kept);
    const storing = writeAppFile(storedAs, file).catch((error) => {
      console.debug('picture not kept with the draft:', error);
      this.files.delete(file);
    });
    this.stored = Promise.all([this.stored, storing]);
    return kept;
  }

  /** Its new address; empty when the phone hasn't kept it. */
  private async restoreFile(kept: KeptFile | undefined): Promise<string> {
    const stored = kept && (await readAppFile(kept.storedAs));
    if (!stored) return '';
    const file = new File([stored], kept.name, kept);
    this.files.set(file, kept);
    return addLocalFile(file);
  }
}

const filePrefix = (id: string) => `draft-${id}-`;

/** For drafts that are forgotten without being opened. */
export const deleteKeptFiles = (ids: readonly string[]): Promise<void> =>
  deleteAppFiles((name) => ids.some((id) => name.startsWith(filePrefix(id)))).catch((error) =>
    console.debug('pictures of a draft not deleted:', error),
  );
