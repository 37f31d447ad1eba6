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
  private readonly lock = new Lock();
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
   * `writeRecord` writes the draft: at first without new files, so that its words are safe, and again when
   * the files are there. They are taken at once, since they are let go with the page.
   */
  keep(
    media: readonly UploadedMedia[],
    writeRecord: (kept: KeptMedia) => Promise<void>,
  ): Promise<void> {
    const needed = media.flatMap(({ item, objectId }) =>
      [objectId ? '' : item.localUri, item.localThumbUri]
        .filter(hasLocalFile)
        .map((uri) => [uri, getLocalFile(uri)] as const),
    );
    const write = async () => {
      const files = needed.flatMap(([uri, file]) => {
        const kept = this.files.get(file);
        return kept ? [[uri, kept]] : [];
      });
      if (!this.isOver) await writeRecord({ id: this.id, media, files: Object.fromEntries(files) });
    };
    return this.lock.run(async () => {
      await write();
      const newFiles = needed.map(([, file]) => file).filter((file) => !this.files.has(file));
      if (this.isOver || newFiles.length === 0) return;
      for (const file of newFiles) await this.storeFile(file);
      await write();
    });
  }

  /** Nobody waits for a video that is still being written. */
  discard(): void {
    this.isOver = true;
    void this.lock.run(() => deleteKeptFiles([this.id]));
  }

  private async storeFile(file: File): Promise<void> {
    const { name, type, lastModified } = file;
    const storedAs = `${filePrefix(this.id)}${generateUuid()}`;
    try {
      await writeAppFile(storedAs, file);
      this.files.set(file, { storedAs, name, type, lastModified });
    } catch (error) {
      console.debug('picture not kept with the draft:', error);
    }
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
