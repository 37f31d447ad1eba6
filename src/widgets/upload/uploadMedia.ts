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

const maxVideoSeconds = 30;

/** The phone can't open the file: a retry can't help. */
export class UnreadableMediaError extends AppException {}

/** Uploads a picture, reduced to the size of screens and without its metadata. */
export async function uploadImageFile(
  file: File,
  scenario: UploadScenario,
  transfer: TransferOptions = {},
): Promise<UploadResult> {
  const size = await readPictureSize(file);
  const picture = await redrawPicture(file, size).catch(refusePicture);
  return uploadFileToStorage(picture, {
    scenario,
    // The layout of posts depends on the size of the thumbnail.
    imageSize: scenario === 'post' ? fitThumbnailSize(size.width, size.height) : undefined,
    ...transfer,
  });
}

/** Rejects with a message for the user if the phone can't open the picture. */
export const readPictureSize = (file: File): Promise<PixelSize> =>
  readImageFileSize(file).catch(refusePicture);

function refusePicture(cause: unknown): never {
  throw new UnreadableMediaError('这张图片打不开，请换一张', { cause });
}

/** Uploads a video unchanged, since browsers can't compress videos. */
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

/** The backend expects one second less than the video has, and no fractions. */
export function countPostSeconds(duration: number): number {
  return Math.min(maxVideoSeconds, Math.max(0, Math.floor(duration) - 1));
}
