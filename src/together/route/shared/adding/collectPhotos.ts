import { showTextToast } from '#/widgets/toast/toasts';
import type { MediaUploadListModel } from '#/widgets/upload/MediaUploadListModel';

/**
 * Call it before a form is sent. Waits for all uploads and returns the object ids. Undefined if the page was closed, or
 * with a toast if an upload has failed or there is no network.
 */
export async function collectPhotos(photos: MediaUploadListModel): Promise<string[] | undefined> {
  if (globalThis.navigator?.onLine === false) {
    showTextToast('现在没有网络，联网后再提交');
    return undefined;
  }
  await photos.waitForUploads();
  if (photos.isDisposed) return undefined;
  if (photos.isComplete) return photos.entries.map(({ objectId }) => objectId);
  showTextToast('有照片没传上去，点它重试或者删掉');
  return undefined;
}
