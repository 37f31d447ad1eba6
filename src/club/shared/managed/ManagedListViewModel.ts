import { CursorPagedViewModel } from '#/widgets/viewModel/CursorPagedViewModel';
import { changeClub, type SendChange } from '../changeClub';

/** A list that the staff of a club keeps. While they edit it, its rows show what can be done. */
export abstract class ManagedListViewModel<Item> extends CursorPagedViewModel<Item> {
  isEditing = false;

  /** Calls name this club themselves: the person may be acting for another one elsewhere. */
  constructor(readonly clubId: string) {
    super();
  }

  toggleEditing(): void {
    this.isEditing = !this.isEditing;
    this.notify();
  }

  /**
   * For each action. After a failure the list asks anew: somebody else may have been quicker, or the answer
   * was lost. True after a success.
   */
  protected async change<Answer>(
    send: SendChange<Answer>,
    onSuccess: (answer: Answer) => unknown,
  ): Promise<boolean> {
    const hasChanged = await changeClub(this.clubId, send, onSuccess);
    if (!hasChanged) await this.refresh();
    return hasChanged;
  }

  /** For what an action has changed about some of the items. */
  protected editItems(edit: (item: Item) => Item): void {
    const shown = this.viewState.data;
    if (!shown) return;
    this.setViewStateSuccess({ ...shown, items: shown.items.map(edit) });
    // A refresh that is on its way may still know the old.
    if (this.isBusy && !shown.loadingMore) void this.refresh();
  }

  /** An emptied list has nothing to edit. */
  protected override removeItems(isGone: (item: Item) => boolean): void {
    super.removeItems(isGone);
    if (this.viewState.data?.items.length === 0) this.isEditing = false;
  }
}
