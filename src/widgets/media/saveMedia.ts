import { saveLocalFileToAlbum, saveRemoteFileToAlbum } from '#/platform/album/album';
import type { MediaItem } from '#/platform/media/mediaItem';
import { showActionSheet } from '../sheet/actionSheet';
import { hideLoadingToast, showLoadingToast, showTextToast } from '../toast/toasts';

export async function askToSaveMedia(item: MediaItem): Promise<void> {
  const answer = await showActionSheet([item.type === 'image' ? '保存图片' : '保存视频']);
  if (answer === 0) await saveMediaToAlbum(item);
}

async function saveMediaToAlbum(item: MediaItem): Promise<void> {
  showLoadingToast({ message: '正在保存...' });
  try {
    if (await saveItem(item)) showMediaSavedToast(item);
  } catch (error) {
    console.warn('a file was not saved:', error);
    showTextToast('没有保存成功，请稍后重试');
  } finally {
    hideLoadingToast();
  }
}

function saveItem({ remoteUrl, localUri }: MediaItem): Promise<boolean> {
  const isRemote = remoteUrl.startsWith('http');
  return isRemote ? saveRemoteFileToAlbum(remoteUrl) : saveLocalFileToAlbum(localUri);
}

function showMediaSavedToast({ type }: MediaItem): void {
  showTextToast(type === 'image' ? '图片已保存到相册' : '视频已保存到相册');
}
