import { peltraClient } from '#/data/clients';
import { wrapAsViewState } from '#/data/viewState';
import { Op } from '#/proto/gen/peltra/profile_pb';
import { awaitViewStateWithToast } from '#/widgets/toast/awaitViewStateWithToast';
import { PagedListViewModel } from '#/widgets/viewModel/PagedListViewModel';
import { postUserTags } from '../../profileRepository';

/** A person's tags while they are being chosen, and those that the backend offers to everybody. */
export class TagEditorModel extends PagedListViewModel<string[]> {
  selected: readonly string[];

  /** Takes the tags that the profile has; each save that succeeds brings them nearer to the chosen. */
  constructor(private saved: readonly string[]) {
    super();
    this.selected = saved;
  }

  get hasChanges(): boolean {
    const { saved, selected } = this;
    return saved.length !== selected.length || saved.some((tag) => !selected.includes(tag));
  }

  protected async load(): Promise<string[]> {
    return (await peltraClient().callListAvailableTags()).tags;
  }

  select(tag: string): void {
    if (!tag || this.selected.includes(tag)) return;
    this.selected = [...this.selected, tag];
    this.notify();
  }

  /** An offered tag goes to the front of the offer, where it is found again. */
  unselect(tag: string): void {
    this.selected = this.selected.filter((it) => it !== tag);
    const offer = this.viewState.data ?? [];
    if (offer.includes(tag)) this.setViewStateSuccess([tag, ...offer.filter((it) => it !== tag)]);
    this.notify();
  }

  /** Sends what has changed. After a failure the next try sends only the rest. */
  readonly save = async (): Promise<boolean> => {
    const { saved, selected } = this;
    const added = selected.filter((tag) => !saved.includes(tag));
    const removed = saved.filter((tag) => !selected.includes(tag));
    return (
      (await this.send(added, Op.TAG, [...saved, ...added])) &&
      (await this.send(removed, Op.UNTAG, selected))
    );
  };

  private async send(tags: string[], op: Op, savedThen: readonly string[]): Promise<boolean> {
    if (tags.length === 0) return true;
    const answer = await awaitViewStateWithToast(wrapAsViewState(postUserTags(tags, op)), () => {
      this.saved = savedThen;
    });
    return answer.state === 'success';
  }
}
