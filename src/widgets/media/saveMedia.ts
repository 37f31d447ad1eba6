/*
 * Offers to save one picture or video to the phone's album and reports the outcome in toasts. A
 * loading toast covers the whole save, which takes the remote or the local path depending on the
 * item's address.
 */
import { saveLocalFileToAlbum, saveRemoteFileToAlbum } from '#/platform/album/album';
import type { MediaItem } from '#/platform/media/mediaItem';
import { showConfirmDialog } from '../dialog/confirmDialog';
import { showActionSheet } from '../sheet/actionSheet';
import {
  hideLoadingToast,
  showLoadingToast,
  showTextToast,
  showToastWithOptions,
} from '../toast/toasts';

export async function askToSaveMedia(item: MediaItem): Promise<void> {
  const answer = await showActionSheet([item.type === 'image' ? '保存图片' : '保存视频']);
  // The sheet has a single entry, so 0 means that it was chosen; any other answer ends here
  // without a toast.
  if (answer === 0) await saveMediaToAlbum(item);
}

async function saveMediaToAlbum(item: MediaItem): Promise<void> {
  showLoadingToast({ message: '正在保存...' });
  try {
    // A false result shows neither the success nor the failure toast; only a thrown error counts
    // as a failure.
    if (await saveItem(item)) showMediaSavedToast(item);
  } catch (error) {
    console.warn('a file was not saved:', error);
    showTextToast('没有保存成功，请稍后重试');
  } finally {
    // Runs on each outcome, even if `askForSavingTap` has already hidden the toast.
    hideLoadingToast();
  }
}

function saveItem({ remoteUrl, localUri }: MediaItem): Promise<boolean> {
  // The prefix matches `https` too. An empty `remoteUrl` leads to the local file.
  const isRemote = remoteUrl.startsWith('http');
  return isRemote
    ? saveRemoteFileToAlbum(remoteUrl, askForSavingTap)
    : saveLocalFileToAlbum(localUri);
}

/** The file is ready, but its download took so long that Safari wants another tap. */
export async function askForSavingTap(): Promise<boolean> {
  hideLoadingToast();
  return (
    (await showConfirmDialog('已经准备好了，现在保存吗？', { confirmText: '保存' })) === 'right'
  );
}

function showMediaSavedToast({ type }: MediaItem): void {
  const text = type === 'image' ? '图片已保存到相册' : '视频已保存到相册';
  // The picture stays visible.
  showToastWithOptions({ text, position: 'bottom' });
}
