/*
 * Loads the block list page by page and lets the user take people off it. Unblocking asks first,
 * then tells the backend, and touches the loaded list only after a success.
 */
import { peltraClient } from '#/data/clients';
import { wrapAsViewState } from '#/data/viewState';
import type { UserBaseProfile } from '#/proto/gen/peltra/person_pb';
import { showConfirmDialog } from '#/widgets/dialog/confirmDialog';
import { awaitViewStateWithToast } from '#/widgets/toast/awaitViewStateWithToast';
import { showTextToast } from '#/widgets/toast/toasts';
import { CursorPagedViewModel, type FetchedPage } from '#/widgets/viewModel/CursorPagedViewModel';
import { blockType, changeBlock } from '../shared/blocks';

export class BlockListViewModel extends CursorPagedViewModel<UserBaseProfile> {
  readonly unblock = async ({ id }: UserBaseProfile): Promise<void> => {
    const answer = await showConfirmDialog('确定要将他移出黑名单吗？');
    // Only the right button confirms. Any other answer leaves the person blocked.
    if (answer !== 'right') return;
    await awaitViewStateWithToast(wrapAsViewState(changeBlock(id, false)), () => {
      showTextToast('已移除黑名单');
      // Removes the row from the loaded items by id, so this step needs no new fetch.
      this.removeItems((person) => person.id === id);
    });
  };

  protected async fetchPage(cursor: string, limit: number): Promise<FetchedPage<UserBaseProfile>> {
    const request = { pagination: { cursor, limit }, blockType };
    const { blockedUsers, nextCursor } = await peltraClient().callGetBlockList(request);
    // The base class works with `items`, so the field of the response is renamed here.
    return { items: blockedUsers, nextCursor };
  }
}
