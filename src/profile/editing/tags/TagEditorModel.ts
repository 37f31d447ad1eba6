import { peltraClient } from '#/data/clients';
import { wrapAsViewState } from '#/data/viewState';
import { Op } from '#/proto/gen/peltra/profile_pb';
import { awaitViewStateWithToast } from '#/widgets/toast/awaitViewStateWithToast';
import { PagedListViewModel } from '#/widgets/viewModel/PagedListViewModel';
import { postUserTags } from '../../profileRepository';

/** The selected tags, and the list of tags that the backend offers. */
export class TagEditorModel extends PagedListViewModel<string[]> {
  selected: readonly string[];

  /** `saved` are the tags of the profile. Each successful save updates them. */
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

  /** Moves an offered tag to the front of the list, where it is easy to find again. */
  unselect(tag: string): void {
    this.selected = this.selected.filter((it) => it !== tag);
    const offer = this.viewState.data ?? [];
    if (offer.includes(tag)) this.setViewStateSuccess([tag, ...offer.filter((it) => it !== tag)]);
    this.notify();
  }

  /** Sends only the changes. After a failure, a retry sends the rest. */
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
