import { CursorPagedViewModel, type PagedItems } from '#/widgets/viewModel/CursorPagedViewModel';
import { changeClub, type SendChange } from '../changeClub';

/** A list that the staff of a club can edit. In edit mode, the rows show their buttons. */
export abstract class ManagedListViewModel<Item> extends CursorPagedViewModel<Item> {
  isEditing = false;

  /** Pass `clubId` in every call: the current club may be another one. */
  constructor(readonly clubId: string) {
    super();
  }

  toggleEditing(): void {
    this.isEditing = !this.isEditing;
    this.notify();
  }

  /** In edit mode, the rows stay: the user would press the button of another one. */
  protected override showNews(present: PagedItems<Item>): void {
    if (!this.isEditing) super.showNews(present);
  }

  /**
   * Use it for every change. After a failure it refreshes the list: somebody else may have made the change, or the
   * answer was lost. Resolves with true after a success.
   */
  protected async change<Answer>(
    send: SendChange<Answer>,
    onSuccess: (answer: Answer) => unknown,
  ): Promise<boolean> {
    const hasChanged = await changeClub(this.clubId, send, onSuccess);
    if (!hasChanged) await this.refresh();
    return hasChanged;
  }

  /** Changes items locally after a successful action. */
  protected editItems(edit: (item: Item) => Item): void {
    const shown = this.viewState.data;
    if (!shown) return;
    this.setViewStateSuccess({ ...shown, items: shown.items.map(edit) });
    // A running refresh may still return the old items, so start it again.
    if (this.isBusy && !shown.loadingMore) void this.refresh();
  }

  /** Ends the edit mode when the list is empty. */
  protected override removeItems(isGone: (item: Item) => boolean): void {
    super.removeItems(isGone);
    if (this.viewState.data?.items.length === 0) this.isEditing = false;
  }
}
