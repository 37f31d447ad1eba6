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
  type SentCampaign,
} from './campaignDraft';

const maxDrafts = 3;
/** The last campaign that was sent, with the id of its draft. */
const sentCampaignKey = 'sent_campaign';

export interface KeptDraft
  extends Pick<
    CampaignEditorState,
    'clubId' | 'templateKind' | 'draft' | 'groups' | 'published' | 'unanswered'
  > {
  /** Entries without an object id still have to be uploaded. */
  readonly media: readonly UploadedMedia[];
}

interface KeptRecord extends KeptDraft, KeptMedia {
  readonly editor: string;
}

/** Stores the draft of one editor until it is published or discarded. */
export class DraftKeeper {
  private readonly media = new MediaKeeper();

  constructor(
    private readonly box: KeyValueBox,
    /** The key of the draft: "new", "copy" or "edit" with an id. */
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

  /** Tells other tabs with the same draft that it is being published. It stays noted when the draft is discarded. */
  async noteSent(sent: SentCampaign | undefined): Promise<void> {
    await this.box.putKeyValue(sentCampaignKey, toStoredValue({ id: this.media.id, sent }));
  }

  /** Undefined if the draft was never sent. Without `sent`, the backend has refused it. */
  async findSent(): Promise<{ readonly sent?: SentCampaign } | undefined> {
    const noted = (await this.box.getKeyValue(sentCampaignKey)) as unknown as
      | { id: string; sent?: SentCampaign }
      | undefined;
    return noted?.id === this.media.id ? noted : undefined;
  }

  /** After this call, nothing is stored any more. */
  async discard(): Promise<void> {
    this.media.discard();
    await newQuestionsDraft(this.editor).forget();
    const records = await this.readRecords();
    await this.writeRecords(records.filter(({ editor }) => editor !== this.editor));
  }

  private async writeRecord(record: KeptRecord): Promise<void> {
    const others = (await this.readRecords()).filter(({ editor }) => editor !== this.editor);
    if (this.media.isOver) return;
    await this.writeRecords([record, ...others.slice(0, maxDrafts - 1)]);
    const forgotten = others.slice(maxDrafts - 1);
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

/** An older version of the app may have stored the draft: new fields get their defaults. */
const addDefaults = <Written extends Pick<PublishedCampaign, 'draft' | 'groups'>>(
  written: Written,
): Written => ({
  ...written,
  draft: { ...newCampaignDraft(), ...written.draft },
  groups: written.groups.map((group) => ({ ...newCampaignGroup(group.name), ...group })),
});

/** Removes unset fields, which the store doesn't accept. */
function toStoredValue(value: unknown): StoredValue {
  if (Array.isArray(value)) return value.map(toStoredValue);
  if (typeof value !== 'object' || value === null || value instanceof Date) {
    return value as StoredValue;
  }
  const fields = Object.entries(value).filter(([, field]) => field !== undefined);
  return Object.fromEntries(fields.map(([name, field]) => [name, toStoredValue(field)]));
}
