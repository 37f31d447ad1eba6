import type { KeyValueBox } from '#/data/stores/keyValueCache';
import type { StoredValue } from '#/data/stores/valueBytes';
import { campaignDraftsKey } from '#/post/shared/campaignDraftFiles';
import { newQuestionsDraft } from '#/questionnaire/shared/questionsDraft';
import { deleteKeptFiles, type KeptMedia, MediaKeeper } from '#/widgets/upload/MediaKeeper';
import type { UploadedMedia } from '#/widgets/upload/MediaUploadListModel';
import {
  type CampaignEditorState,
  newCampaignDraft,
  newCampaignGroup,
  type PublishedCampaign,
} from './campaignDraft';

const mostKept = 3;

export interface KeptDraft
  extends Pick<
    CampaignEditorState,
    'clubId' | 'templateKind' | 'draft' | 'groups' | 'published' | 'unanswered'
  > {
  /** Those without an object id still have to be uploaded. */
  readonly media: readonly UploadedMedia[];
}

interface KeptRecord extends KeptDraft, KeptMedia {
  readonly editor: string;
}

/** Keeps what is written in one editor until it is published or given up. */
export class DraftKeeper {
  private readonly media = new MediaKeeper();

  constructor(
    private readonly box: KeyValueBox,
    /** Names what is written: a new campaign of a club, a change of a campaign. */
    readonly editor: string,
  ) {}

  async read(): Promise<KeptDraft | undefined> {
    const record = (await this.readRecords()).find(({ editor }) => editor === this.editor);
    if (!record) return undefined;
    const { published, unanswered } = record;
    return {
      ...addDefaults(record),
      published: published && addDefaults(published),
      unanswered: unanswered && addDefaults(unanswered),
      media: await this.media.restore(record),
    };
  }

  keep(draft: KeptDraft): Promise<void> {
    const { editor } = this;
    return this.media.keep(draft.media, (kept) => this.writeRecord({ ...draft, ...kept, editor }));
  }

  /** After this nothing is kept any more. */
  async discard(): Promise<void> {
    this.media.discard();
    await newQuestionsDraft(this.editor).forget();
    const records = await this.readRecords();
    await this.writeRecords(records.filter(({ editor }) => editor !== this.editor));
  }

  private async writeRecord(record: KeptRecord): Promise<void> {
    const others = (await this.readRecords()).filter(({ editor }) => editor !== this.editor);
    if (this.media.isOver) return;
    await this.writeRecords([record, ...others.slice(0, mostKept - 1)]);
    const forgotten = others.slice(mostKept - 1);
    if (forgotten.length === 0) return;
    await deleteKeptFiles(forgotten.map(({ id }) => id));
    for (const { editor } of forgotten) await newQuestionsDraft(editor).forget();
  }

  private async readRecords(): Promise<KeptRecord[]> {
    const records = await this.box.getKeyValue(campaignDraftsKey);
    return Array.isArray(records) ? (records as unknown as KeptRecord[]) : [];
  }

  private writeRecords(records: readonly KeptRecord[]): Promise<void> {
    return this.box.putKeyValue(campaignDraftsKey, toStoredValue(records));
  }
}

/** An older version of the app may have written it: new fields get their defaults. */
const addDefaults = <Written extends Pick<PublishedCampaign, 'draft' | 'groups'>>(
  written: Written,
): Written => ({
  ...written,
  draft: { ...newCampaignDraft(), ...written.draft },
  groups: written.groups.map((group) => ({ ...newCampaignGroup(group.name), ...group })),
});

/** The same without the fields that aren't set, which stores don't know. */
function toStoredValue(value: unknown): StoredValue {
  if (Array.isArray(value)) return value.map(toStoredValue);
  if (typeof value !== 'object' || value === null || value instanceof Date) {
    return value as StoredValue;
  }
  const fields = Object.entries(value).filter(([, field]) => field !== undefined);
  return Object.fromEntries(fields.map(([name, field]) => [name, toStoredValue(field)]));
}
