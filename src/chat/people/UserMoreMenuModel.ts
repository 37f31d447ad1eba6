/*
 * Loads and changes the block state of one person, who is known here by the id in the chat
 * service. Both ways first look up the person's own id, then call the block functions and end in
 * `showBlocked`, which notifies the views. They share one load order, so that a slow answer can't
 * overwrite a newer state.
 */
import { AppException } from '#/data/errors';
import { LoadOrder } from '#/data/LoadOrder';
import { type ViewState, wrapAsViewState } from '#/data/viewState';
import { changeBlock, isBlocked } from '#/profile/shared/blocks';
import { awaitViewStateWithToast } from '#/widgets/toast/awaitViewStateWithToast';
import { showTextToast } from '#/widgets/toast/toasts';
import { BaseViewModel } from '#/widgets/viewModel/BaseViewModel';
import { loadImUserProfile } from '../shared/imUserProfile';

/** Whether the two people of a chat have blocked each other. */
export class UserMoreMenuModel extends BaseViewModel {
  isBlocked = false;
  private readonly loads = this.track(new LoadOrder());

  constructor(private readonly imId: string) {
    super();
  }

  override onStart(): void {
    void this.refresh();
  }

  /** Keeps the last state after a failure. */
  readonly refresh = async (): Promise<void> => {
    // Taken before the request starts. The check fails as soon as a later refresh or a successful
    // toggle has begun a new turn.
    const isNewest = this.loads.begin();
    const { state, data } = await wrapAsViewState(this.findPersonId().then(isBlocked));
    if (state === 'success' && isNewest()) this.showBlocked(data);
  };

  readonly toggleBlock = (): Promise<ViewState<void>> => {
    // Fixed at the press: a refresh may change `isBlocked` during the request, but the request,
    // the new state and the toast must agree.
    const shouldBlock = !this.isBlocked;
    const change = this.findPersonId().then((id) => changeBlock(id, shouldBlock));
    return awaitViewStateWithToast(wrapAsViewState(change), () => {
      // Drop the answer of a running request: it may be older.
      this.loads.begin();
      this.showBlocked(shouldBlock);
      showTextToast(shouldBlock ? '拉黑成功' : '取消拉黑成功');
    });
  };

  private async findPersonId(): Promise<string> {
    const { id } = await loadImUserProfile(this.imId);
    // Throwing here keeps an empty id from reaching `isBlocked` or `changeBlock`, which run only
    // after this lookup succeeds.
    if (!id) throw new AppException('用户不存在');
    return id;
  }

  private showBlocked(isBlocked: boolean): void {
    this.isBlocked = isBlocked;
    this.notify();
  }
}
