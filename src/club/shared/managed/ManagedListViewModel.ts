import { CursorPagedViewModel } from '#/widgets/viewModel/CursorPagedViewModel';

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
