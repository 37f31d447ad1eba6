import { peltraClient } from '#/data/clients';
import { onceOnlyTimeoutMs } from '#/data/postRpc';
import { wrapAsViewState } from '#/data/viewState';
import { tellChange } from '#/services/changes';
import { getService } from '#/services/locator';
import { UserProfileStore } from '#/services/userProfileStore';
import { showConfirmDialog } from '#/widgets/dialog/confirmDialog';
import { awaitViewStateWithToast } from '#/widgets/toast/awaitViewStateWithToast';
import { buildSuccessToastOptions } from '#/widgets/toast/successToast';
import { showTextToast, showToastWithOptions } from '#/widgets/toast/toasts';

/** Returns whether the person is followed now. */
export async function follow(id: string): Promise<boolean> {
  const isFollowed = await changeFollow(id, true);
  if (isFollowed) {
    showToastWithOptions(buildSuccessToastOptions('Peltra，有熟人～', '添加熟人成功'));
  }
  return isFollowed;
}

/** Asks for confirmation. Returns whether the person is still followed. */
export async function unfollow(id: string): Promise<boolean> {
  const answer = await showConfirmDialog('', {
    message: '真的要和他散了吗？',
    confirmText: '确定',
  });
  if (answer !== 'right') return true;
  const isFollowed = await changeFollow(id, false);
  if (!isFollowed) showTextToast('取消成功');
  return isFollowed;
}

/**
 * Returns whether the person is followed now. After a failure, loads the profile: the answer may have been lost after a
 * success.
 */
async function changeFollow(id: string, shouldFollow: boolean): Promise<boolean> {
  const options = { timeoutMs: onceOnlyTimeoutMs };
  const answer = await wrapAsViewState<unknown>(
    shouldFollow
      ? peltraClient().callFollowUser({ id }, options)
      : peltraClient().callUnfollowUser({ id }, options),
  );
  tellFollowChange(id);
  if (answer.state === 'success') return shouldFollow;
  const { data: profile } = await wrapAsViewState(peltraClient().callGetProfileV2({ id }));
  const isFollowed = profile?.following ?? !shouldFollow;
  if (isFollowed !== shouldFollow) await awaitViewStateWithToast(answer);
  return isFollowed;
}

/** Refreshes both profiles, since the counts and lists of both have changed. */
function tellFollowChange(id: string): void {
  const ownId = getService(UserProfileStore).getCurrentUserProfile()?.id;
  tellChange('person', id);
  if (ownId) tellChange('person', ownId);
}
