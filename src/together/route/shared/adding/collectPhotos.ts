import { showTextToast } from '#/widgets/toast/toasts';
import type { MediaUploadListModel } from '#/widgets/upload/MediaUploadListModel';

/**
 * Waits for all uploads and returns the object ids. Undefined if an upload has failed, with a toast, or if the page was
 * closed.
 */
export async function collectPhotos(photos: MediaUploadListModel): Promise<string[] | undefined> {
  await photos.waitForUploads();
  if (photos.isDisposed) return undefined;
  if (photos.isComplete) return photos.entries.map(({ objectId }) => objectId);
  showTextToast('有照片没传上去，点它重试或者删掉');
  return undefined;
}
