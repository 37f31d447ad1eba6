import { Lock } from '#/data/lock';
import type { TransferOptions } from '#/data/upload/putFileToStorage';
import { type UploadResult, uploadFileToStorage } from '#/data/upload/uploadFileToStorage';
import { compressPicture, readImageFileSize } from '#/platform/media/pictures';
import { readVideoInfo } from '#/platform/media/videos';
import { fitThumbnailSize } from '../image/fitThumbnailSize';

const compression = new Lock();
const longestDuration = 30;

/** Sends a picture of a post, in a size for screens. */
export async function uploadImageFile(
  file: File,
  transfer: TransferOptions,
): Promise<UploadResult> {
  const size = await readImageFileSize(file);
  const picture = await compression.run(() => compressPicture(file, size));
  return uploadFileToStorage(picture, {
    scenario: 'post',
    contentType: 'image/jpeg',
    imageSize: fitThumbnailSize(size.width, size.height),
    ...transfer,
  });
}

/** Sends a video of a post as it is: browsers have nothing that makes videos smaller. */
export async function uploadVideoFile(
  file: File,
  transfer: TransferOptions,
): Promise<UploadResult> {
  const { duration, width, height } = await readVideoInfo(file);
  return uploadFileToStorage(file, {
    scenario: 'post',
    contentType: 'video/mp4',
    videoInfo: {
      durationSeconds: countPostSeconds(duration),
      widthPx: width,
      heightPx: height,
    },
    stallLimit: 60_000,
    ...transfer,
  });
}

/** The backend counts the whole seconds before the last one. */
export function countPostSeconds(duration: number): number {
  return Math.min(longestDuration, Math.max(0, Math.floor(duration) - 1));
}
