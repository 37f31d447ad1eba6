import { peltraClient } from '#/data/clients';
import { wrapAsViewState } from '#/data/viewState';
import { tellChange } from '#/services/changes';
import { getService } from '#/services/locator';
import { UserProfileStore } from '#/services/userProfileStore';
import { showConfirmDialog } from '#/widgets/dialog/confirmDialog';
import { awaitViewStateWithToast } from '#/widgets/toast/awaitViewStateWithToast';
import { buildSuccessToastOptions } from '#/widgets/toast/successToast';
import { showTextToast, showToastWithOptions } from '#/widgets/toast/toasts';

/** Whether the person is followed now. */
export async function follow(id: string): Promise<boolean> {
  const call = wrapAsViewState(peltraClient().callFollowUser({ id }));
  const { state } = await awaitViewStateWithToast(call, () => {
    showToastWithOptions(buildSuccessToastOptions('Peltra，有熟人～', '添加熟人成功'));
    tellFollowChange(id);
  });
  return state === 'success';
}

/** Asks first. Whether the person is no longer followed. */
export async function unfollow(id: string): Promise<boolean> {
  const answer = await showConfirmDialog('', {
    message: '真的要和他散了吗？',
    confirmText: '确定',
  });
  if (answer !== 'right') return false;
  const call = wrapAsViewState(peltraClient().callUnfollowUser({ id }));
  const { state } = await awaitViewStateWithToast(call, () => {
    showTextToast('取消成功');
    tellFollowChange(id);
  });
  return state === 'success';
}

/** The counts and lists of both have changed. */
function tellFollowChange(id: string): void {
  const ownId = getService(UserProfileStore).getCurrentUserProfile()?.id;
  tellChange('person', id);
  if (ownId) tellChange('person', ownId);
}
