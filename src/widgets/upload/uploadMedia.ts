import { AppException } from '#/data/errors';
import type { TransferOptions } from '#/data/upload/putFileToStorage';
import {
  type UploadResult,
  type UploadScenario,
  uploadFileToStorage,
} from '#/data/upload/uploadFileToStorage';
import { type PixelSize, readImageFileSize, redrawPicture } from '#/platform/media/pictures';
import { readVideoInfo } from '#/platform/media/videos';
import { fitThumbnailSize } from '../image/fitThumbnailSize';

const longestDuration = 30;

/** This phone can't open the file, however often it tries. */
export class UnreadableMediaError extends AppException {}

/** Sends a picture in a size for screens, and without what the camera has written into it. */
export async function uploadImageFile(
  file: File,
  scenario: UploadScenario,
  transfer: TransferOptions = {},
): Promise<UploadResult> {
  const size = await readPictureSize(file);
  const picture = await redrawPicture(file, size).catch(refusePicture);
  return uploadFileToStorage(picture, {
    scenario,
    // Posts lay their pictures out by the size of the small ones.
    imageSize: scenario === 'post' ? fitThumbnailSize(size.width, size.height) : undefined,
    ...transfer,
  });
}

/** Fails with words for the person when the phone can't open the picture. */
export const readPictureSize = (file: File): Promise<PixelSize> =>
  readImageFileSize(file).catch(refusePicture);

function refusePicture(cause: unknown): never {
  throw new UnreadableMediaError('这张图片打不开，请换一张', { cause });
}

/** Sends a video as it is: browsers have nothing that makes videos smaller. */
export async function uploadVideoFile(
  file: File,
  scenario: UploadScenario,
  transfer: TransferOptions = {},
): Promise<UploadResult> {
  const { duration, width, height } = await readVideoInfo(file).catch(refuseVideo);
  return uploadFileToStorage(file, {
    scenario,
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

export function refuseVideo(cause: unknown): never {
  throw new UnreadableMediaError('这个视频打不开，请换一个', { cause });
}

/** The backend counts the whole seconds before the last one. */
export function countPostSeconds(duration: number): number {
  return Math.min(longestDuration, Math.max(0, Math.floor(duration) - 1));
}
