import { showTextToast } from '#/widgets/toast/toasts';
import type { MediaUploadListModel } from '#/widgets/upload/MediaUploadListModel';

/**
 * The object ids, once nothing is on its way any more. None while a photo has failed, which the person
 * is told, or when they have left.
 */
export async function collectPhotos(photos: MediaUploadListModel): Promise<string[] | undefined> {
  await photos.waitForUploads();
  if (photos.isDisposed) return undefined;
  if (photos.isComplete) return photos.entries.map(({ objectId }) => objectId);
  showTextToast('有照片没传上去，点它重试或者删掉');
  return undefined;
}
