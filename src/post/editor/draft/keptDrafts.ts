import type { KeyValueBox } from '#/data/stores/keyValueCache';
import type { StoredValue } from '#/data/stores/valueBytes';
import { campaignDraftsKey } from '#/post/shared/campaignDraftFiles';
import { newQuestionsDraft } from '#/questionnaire/shared/questionsDraft';
import { deleteKeptFiles, type KeptMedia, MediaKeeper } from '#/widgets/upload/MediaKeeper';
import {
  type CampaignEditorState,
  newCampaignDraft,
  newCampaignGroup,
  type PublishedCampaign,
  type SentCampaign,
} from './campaignDraft';

const maxDrafts = 3;
const keepingDelayMs = 300;
/** The last campaign that was sent, with the id of its draft. */
const sentCampaignKey = 'sent_campaign';

/** The stored part of the editor's state. Pictures without an object id still have to be uploaded. */
export type KeptDraft = Pick<
  CampaignEditorState,
  'clubId' | 'templateKind' | 'draft' | 'groups' | 'loadedMedia' | 'published' | 'unanswered'
>;

interface KeptRecord extends Omit<KeptDraft, 'loadedMedia'>, KeptMedia {
  readonly editor: string;
}

/** Stores the draft of one editor until it is published or discarded. */
export class DraftKeeper {
  private readonly media = new MediaKeeper();
  private timer?: ReturnType<typeof setTimeout> | undefined;
  private lastKeeping = Promise.resolve();

  constructor(
    private readonly box: KeyValueBox,
    /** The key of the draft: "new", "copy" or "edit" with an id. */
    readonly editor: string,
    /** Returns the draft as it is now. */
    private readonly getDraft: () => KeptDraft,
  ) {}

  async read(): Promise<KeptDraft | undefined> {
    const record = (await this.readRecords()).find(({ editor }) => editor === this.editor);
    if (!record) return undefined;
    const { published, unanswered } = record;
    return {
      ...addDefaults(record),
      published: published && addDefaults(published),
      unanswered: unanswered && addDefaults(unanswered),
      loadedMedia: await this.media.restore(record),
    };
  }

  /** Stores the draft after a short delay, with all changes until then. */
  keepSoon(): void {
    this.timer ??= setTimeout(() => this.keepNow(), keepingDelayMs);
  }

  /** Stores pending changes now instead of after the delay. Resolves when everything is stored. */
  keepNow(): Promise<void> {
    if (this.timer) this.lastKeeping = this.keep();
    return this.lastKeeping;
  }

  private async keep(): Promise<void> {
    clearTimeout(this.timer);
    this.timer = undefined;
    const { editor } = this;
    const { clubId, templateKind, draft, groups, loadedMedia, published, unanswered } =
      this.getDraft();
    const written = { editor, clubId, templateKind, draft, groups, published, unanswered };
    await this.media
      .keep(loadedMedia, (media) => this.writeRecord({ ...written, ...media }))
      .catch((error) => console.debug('draft not kept:', error));
  }

  /** Tells other tabs with the same draft that it is being published. It stays noted when the draft is discarded. */
  async noteSent(sent: SentCampaign | undefined): Promise<void> {
    await this.box
      .putKeyValue(sentCampaignKey, toStoredValue({ id: this.media.id, sent }))
      .catch((error) => console.debug('sent campaign not noted:', error));
  }

  /** The last request to publish this draft, also from another tab. */
  async findSent(): Promise<SentCampaign | undefined> {
    const noted = (await this.box.getKeyValue(sentCampaignKey)) as unknown as
      | { id: string; sent?: SentCampaign }
      | undefined;
    // Without `sent`, the backend has refused the request, or the draft has become another campaign.
    return noted?.id === this.media.id ? noted.sent : this.getDraft().unanswered;
  }

  /** After this call, nothing is stored any more: the next time, the editor starts empty. */
  async discard(): Promise<void> {
    clearTimeout(this.timer);
    this.timer = undefined;
    this.media.discard();
    try {
      await newQuestionsDraft(this.editor).forget();
      const records = await this.readRecords();
      await this.writeRecords(records.filter(({ editor }) => editor !== this.editor));
    } catch (error) {
      console.debug('draft not discarded:', error);
    }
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
