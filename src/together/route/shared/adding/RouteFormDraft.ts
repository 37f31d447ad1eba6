import { PersonalDraft } from '#/data/stores/PersonalDraft';
import { type KeptMedia, MediaKeeper } from '#/widgets/upload/MediaKeeper';
import type { MediaUploadListModel } from '#/widgets/upload/MediaUploadListModel';
import type { BaseViewModel } from '#/widgets/viewModel/BaseViewModel';
import { routeFormsKey } from '../forgetRouteForms';

interface KeptForm<Input> extends KeptMedia {
  readonly input: Input;
  readonly begunAt: number;
}

/** Stores the input of a route form, with its photos, until the backend has it. */
export class RouteFormDraft<Input> {
  private readonly draft: PersonalDraft<KeptForm<Input>>;
  private media = new MediaKeeper();
  private begunAt: number | undefined;
  /** Photos notify often during an upload. Write only when the content has changed. */
  private lastContent = '';
  /** True when the form was sent or given up. */
  isOver = false;

  /** `name` identifies the form, and the route or report that it is about. */
  constructor(
    name: string,
    private readonly photos: MediaUploadListModel,
  ) {
    this.draft = new PersonalDraft(routeFormsKey, name);
  }

  /**
   * Restores the stored input. From then on, stores the result of `readInput` whenever the form notifies. `onReturn`
   * gets the time when the restored input was begun: some of it may have been sent since.
   */
  async follow(
    form: BaseViewModel & Input,
    readInput: () => Input | undefined,
    onReturn: (begunAt: number) => void,
  ): Promise<void> {
    // Don't store a form before the first change.
    this.lastContent = this.describe(readInput());
    const kept = await this.draft.read();
    if (kept) {
      this.begunAt = kept.begunAt;
      Object.assign(form, kept.input);
      onReturn(kept.begunAt);
      this.photos.restoreMedia(await this.media.restore(kept));
    }
    form.subscribe(() => this.keep(readInput()));
    form.notify();
  }

  /** Deletes the draft when `input` is undefined. */
  keep(input: Input | undefined): void {
    const content = this.describe(input);
    if (this.isOver || content === this.lastContent) return;
    this.lastContent = content;
    if (input) this.write(input);
    else if (this.begunAt) void this.clear();
  }

  /** Deletes the draft and stops storing. */
  async forget(): Promise<void> {
    this.isOver = true;
    await this.clear();
  }

  private write(input: Input): void {
    this.begunAt ??= Date.now();
    const { begunAt } = this;
    this.media
      .keep(this.listMedia(), (kept) => this.draft.keep({ ...kept, input, begunAt }))
      .catch((error) => console.debug('failed to store the input:', error));
  }

  private async clear(): Promise<void> {
    this.media.discard();
    this.media = new MediaKeeper();
    this.begunAt = undefined;
    await this.draft.forget().catch((error) => console.debug('failed to delete the input:', error));
  }

  private describe(input: Input | undefined): string {
    return input ? JSON.stringify({ input, media: this.listMedia() }) : '';
  }

  private listMedia() {
    return this.photos.entries.map(({ item, objectId }) => ({ item, objectId }));
  }
}
