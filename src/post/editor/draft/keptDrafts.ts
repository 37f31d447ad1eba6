import { Lock } from '#/data/lock';
import type { KeyValueBox } from '#/data/stores/keyValueCache';
import type { StoredValue } from '#/data/stores/valueBytes';
import { deleteAppFiles, readAppFile, writeAppFile } from '#/platform/files/appFiles';
import { addLocalFile, getLocalFile, hasLocalFile } from '#/platform/media/localFiles';
import type { UploadedMedia } from '#/widgets/upload/MediaUploadListModel';
import {
  type CampaignEditorState,
  type CampaignGroupDraft,
  newCampaignDraft,
  newCampaignGroup,
  newDraftId,
} from './campaignDraft';

/** Rename it when a field changes its meaning: that drops old drafts. New fields get their defaults. */
const storeKey = 'campaign_drafts';
const mostKept = 3;

export interface KeptDraft
  extends Pick<CampaignEditorState, 'clubId' | 'templateKind' | 'draft' | 'groups' | 'sent'> {
  /** As they were when an edit began. */
  readonly publishedGroups: readonly CampaignGroupDraft[];
  /** Those without an object id still have to be uploaded. */
  readonly media: readonly UploadedMedia[];
}

interface KeptFile {
  storedAs: string;
  name: string;
  type: string;
  lastModified: number;
}

interface KeptRecord extends KeptDraft {
  /** Begins the names of its files. */
  id: string;
  editor: string;
  /** By the address under which the app held them. */
  files: Record<string, KeptFile>;
}

/**
 * Keeps what is written in one editor until it is published or given up, with pictures and videos
 * that the backend doesn't have yet: a phone may drop the page while its owner looks for more of them.
 */
export class DraftKeeper {
  private id = newDraftId();
  private readonly lock = new Lock();
  private readonly files = new Map<File, KeptFile>();
  private isOver = false;

  constructor(
    private readonly box: KeyValueBox,
    /** Names what is written: a new campaign of a club, a change of a campaign. */
    private readonly editor: string,
  ) {}

  async read(): Promise<KeptDraft | undefined> {
    const record = (await this.readRecords()).find(({ editor }) => editor === this.editor);
    if (!record) return undefined;
    this.id = record.id;
    const media = await Promise.all(
      record.media.map(async ({ item, objectId }) => ({
        objectId,
        item: {
          ...item,
          localUri: await this.restoreFile(record.files[item.localUri]),
          localThumbUri: await this.restoreFile(record.files[item.localThumbUri]),
        },
      })),
    );
    return {
      ...record,
      // An older version of the app may have written it: new fields get their defaults.
      draft: { ...newCampaignDraft(), ...record.draft },
      groups: record.groups.map((group) => ({ ...newCampaignGroup(group.name), ...group })),
      media: media.filter(({ item, objectId }) => objectId || item.localUri),
    };
  }

  /** The files are taken at once: they are let go with the page. */
  keep(draft: KeptDraft): Promise<void> {
    const needed = draft.media.flatMap(({ item, objectId }) =>
      [objectId ? '' : item.localUri, item.localThumbUri]
        .filter(hasLocalFile)
        .map((uri) => [uri, getLocalFile(uri)] as const),
    );
    return this.lock.run(async () => {
      // First the words, and the id by which the files are found again.
      await this.writeRecord(draft, needed);
      const isNew = ([, file]: (typeof needed)[number]) => !this.files.has(file);
      if (this.isOver || !needed.some(isNew)) return;
      for (const [, file] of needed.filter(isNew)) await this.storeFile(file);
      await this.writeRecord(draft, needed);
    });
  }

  /** After this nothing is kept any more. Nobody waits for a video that is still being written. */
  async discard(): Promise<void> {
    this.isOver = true;
    void this.lock.run(() => deleteFilesOf([this.id]));
    const records = await this.readRecords();
    await this.writeRecords(records.filter(({ editor }) => editor !== this.editor));
  }

  private async writeRecord(draft: KeptDraft, needed: (readonly [string, File])[]): Promise<void> {
    const files = Object.fromEntries(
      needed.flatMap(([uri, file]) => {
        const kept = this.files.get(file);
        return kept ? [[uri, kept]] : [];
      }),
    );
    const others = (await this.readRecords()).filter(({ editor }) => editor !== this.editor);
    if (this.isOver) return;
    const record = { ...draft, id: this.id, editor: this.editor, files };
    await this.writeRecords([record, ...others.slice(0, mostKept - 1)]);
    const forgotten = others.slice(mostKept - 1);
    if (forgotten.length > 0) await deleteFilesOf(forgotten.map(({ id }) => id));
  }

  private async storeFile(file: File): Promise<void> {
    const { name, type, lastModified } = file;
    const storedAs = `${filePrefix(this.id)}${newDraftId()}`;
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

  private async readRecords(): Promise<KeptRecord[]> {
    const records = await this.box.getKeyValue(storeKey);
    return Array.isArray(records) ? (records as unknown as KeptRecord[]) : [];
  }

  private writeRecords(records: readonly KeptRecord[]): Promise<void> {
    return this.box.putKeyValue(storeKey, toStoredValue(records));
  }
}

const filePrefix = (id: string) => `draft-${id}-`;

const deleteFilesOf = (ids: readonly string[]) =>
  deleteAppFiles((name) => ids.some((id) => name.startsWith(filePrefix(id)))).catch((error) =>
    console.debug('pictures of a draft not deleted:', error),
  );

/** The same without the fields that aren't set, which stores don't know. */
function toStoredValue(value: unknown): StoredValue {
  if (Array.isArray(value)) return value.map(toStoredValue);
  if (typeof value !== 'object' || value === null || value instanceof Date) {
    return value as StoredValue;
  }
  const fields = Object.entries(value).filter(([, field]) => field !== undefined);
  return Object.fromEntries(fields.map(([name, field]) => [name, toStoredValue(field)]));
}
