import { AppException } from '#/data/errors';
import { type UploadResult, uploadFileToStorage } from '#/data/upload/uploadFileToStorage';
import { describeRpcError } from '#/data/viewState';
import { getLocalFile, releaseLocalFile } from '#/platform/media/localFiles';
import { compressPicture, readImageFileSize } from '#/platform/media/pictures';
import { showActionSheet } from '#/widgets/sheet/actionSheet';
import { hideLoadingToast, showLoadingToast, showTextToast } from '#/widgets/toast/toasts';
import { pickMedia } from '#/widgets/upload/pickMedia';

/** An upload that no longer moves ends by itself, long before this. */
const longestUpload = 600_000;

/**
 * Lets the person choose a picture of themselves or take one, and sends it. Resolves with nothing
 * when they leave, and when it fails, which they are told.
 */
export async function uploadPickedPhoto(signal: AbortSignal): Promise<UploadResult | undefined> {
  const file = await pickPhoto();
  if (!file || signal.aborted) return undefined;
  showLoadingToast({ message: '上传中...', duration: longestUpload });
  try {
    return await uploadPhoto(file, signal);
  } catch (error) {
    if (!signal.aborted) showTextToast(describeRpcError(error));
    return undefined;
  } finally {
    hideLoadingToast();
  }
}

async function pickPhoto(): Promise<File | undefined> {
  const option = await showActionSheet(['从相册选择', '拍照']);
  if (option === undefined) return undefined;
  const [item] = await pickMedia(option === 0 ? 'gallery' : 'camera', 1, 'image');
  if (!item) return undefined;
  const file = getLocalFile(item.localUri);
  releaseLocalFile(item.localUri);
  return file;
}

async function uploadPhoto(file: File, signal: AbortSignal): Promise<UploadResult> {
  const size = await readImageFileSize(file).catch((cause) => {
    throw new AppException('这张图片打不开，请换一张', { cause });
  });
  const picture = await compressPicture(file, size);
  return uploadFileToStorage(picture, { scenario: 'avatar', contentType: 'image/png', signal });
}
