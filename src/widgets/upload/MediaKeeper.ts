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

/** The pictures and videos in the stored record of a draft. */
export interface KeptMedia {
  /** The prefix of the file names. */
  readonly id: string;
  /** Entries without an object id aren't uploaded yet. */
  readonly media: readonly UploadedMedia[];
  /** The stored files, by their earlier local URL. */
  readonly files: Readonly<Record<string, KeptFile>>;
}

/**
 * Stores the pictures and videos of a draft. Those that aren't uploaded yet are stored as files, since the phone may
 * close the page while the user chooses more.
 */
export class MediaKeeper {
  /** True after `discard`: nothing is stored any more. */
  isOver = false;
  /** The same in all tabs that show the draft. */
  id = generateUuid();
  private readonly records = new Lock();
  /** Resolves when all files are written. */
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
   * `writeRecord` stores the draft. New files are written at the same time. If the phone closes the page before they
   * are complete, `restore` skips them.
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

  /** Deletes the files in the background, since a video may still be being written. */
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

  /** Returns the new local URL, or "" if the file wasn't stored. */
  private async restoreFile(kept: KeptFile | undefined): Promise<string> {
    const stored = kept && (await readAppFile(kept.storedAs));
    if (!stored) return '';
    const file = new File([stored], kept.name, kept);
    this.files.set(file, kept);
    return addLocalFile(file);
  }
}

const filePrefix = (id: string) => `draft-${id}-`;

/** Deletes the files of drafts that were never opened again. */
export const deleteKeptFiles = (ids: readonly string[]): Promise<void> =>
  deleteAppFiles((name) => ids.some((id) => name.startsWith(filePrefix(id)))).catch((error) =>
    console.debug('pictures of a draft not deleted:', error),
  );
