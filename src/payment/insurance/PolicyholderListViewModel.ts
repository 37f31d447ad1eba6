/*
 * Holds the stored people, the ids of the chosen ones and the managing mode. The chosen people are
 * derived from the ids and the loaded list at each access, so an id that has no person in the list
 * has no effect.
 */
import { peltraClient } from '#/data/clients';
import { onceOnlyTimeoutMs } from '#/data/postRpc';
import { wrapAsViewState } from '#/data/viewState';
import type { IdentityInfo } from '#/proto/gen/peltra/identity_pb';
import { awaitViewStateWithToast } from '#/widgets/toast/awaitViewStateWithToast';
import { showTextToast } from '#/widgets/toast/toasts';
import { PagedListViewModel } from '#/widgets/viewModel/PagedListViewModel';
import { listPolicyholders } from '../shared/policyholders';

export class PolicyholderListViewModel extends PagedListViewModel<IdentityInfo[]> {
  isManaging = false;

  constructor(private chosenIds: readonly string[]) {
    super();
  }

  /**
   * Goes by the state, so a list that is loading or failed counts as unknown rather than empty.
   */
  get identities(): IdentityInfo[] | undefined {
    return this.viewState.state === 'success' ? this.viewState.data : undefined;
  }

  /** Undefined until the list is loaded. */
  get chosen(): IdentityInfo[] | undefined {
    // Follows the order of the list, not of the taps.
    return this.identities?.filter(({ id }) => this.chosenIds.includes(id));
  }

  protected load(): Promise<IdentityInfo[]> {
    return listPolicyholders();
  }

  /**
   * If removing the id shortens the list, it was chosen: from a and b, toggling a leaves b, while
   * toggling c appends it.
   */
  toggle(id: string): void {
    const others = this.chosenIds.filter((one) => one !== id);
    this.chosenIds = others.length < this.chosenIds.length ? others : [...others, id];
    this.notify();
  }

  /** Clears the choice when the person starts to edit the list. */
  manage(isManaging: boolean): void {
    this.isManaging = isManaging;
    if (isManaging) this.chosenIds = [];
    this.notify();
  }

  async delete(identityId: string): Promise<void> {
    const deletion = peltraClient().callDeleteIdentityInfo(
      { identityId },
      { timeoutMs: onceOnlyTimeoutMs },
    );
    await awaitViewStateWithToast(wrapAsViewState(deletion), () => showTextToast('删除成功~'));
    await this.refreshQuietly();
    // The page hides the button that ends managing when the list is empty, so the mode has to end
    // here.
    if (this.identities?.length === 0) this.manage(false);
  }
}
