import type { UploadResult, UploadScenario } from '#/data/upload/uploadFileToStorage';
import { describeRpcError } from '#/data/viewState';
import { getLocalFile, releaseLocalFile } from '#/platform/media/localFiles';
import { showActionSheet } from '../sheet/actionSheet';
import { hideLoadingToast, showLoadingToast, showTextToast } from '../toast/toasts';
import { type MediaPickSource, pickMedia } from './pickMedia';
import { uploadImageFile } from './uploadMedia';

interface UploadPickedPicturesOptions {
  /** Ends the uploads, mostly because the person has left the page. */
  signal: AbortSignal;
  /** Asked for when it isn't given. */
  source?: MediaPickSource;
  maxCount?: number;
  /** Runs when the person has chosen, and the uploads begin. */
  onStart?: () => void;
}

/** An upload that no longer moves ends by itself, long before this. */
const longestUpload = 600_000;

/**
 * Lets the person choose pictures or take one, and sends them. Resolves with those that arrived, in the
 * order chosen: none when the person leaves. What failed they are told.
 */
export async function uploadPickedPictures(
  scenario: UploadScenario,
  { signal, source, maxCount = 1, onStart }: UploadPickedPicturesOptions,
): Promise<UploadResult[]> {
  const files = await pickPictures(source ?? (await askForSource()), maxCount);
  if (files.length === 0 || signal.aborted) return [];
  onStart?.();
  showLoadingToast({ message: '上传中...', duration: longestUpload });
  const uploads = await Promise.allSettled(
    files.map((file) => uploadImageFile(file, scenario, { signal })),
  );
  if (signal.aborted) {
    hideLoadingToast();
    return [];
  }
  const failures = uploads.filter((upload) => upload.status === 'rejected');
  if (failures[0]) {
    const reason = describeRpcError(failures[0].reason);
    showTextToast(files.length > 1 ? `${failures.length}张没有上传：${reason}` : reason);
  }
  hideLoadingToast();
  return uploads.flatMap((upload) => (upload.status === 'fulfilled' ? [upload.value] : []));
}

async function askForSource(): Promise<MediaPickSource | undefined> {
  const option = await showActionSheet(['从相册选择', '拍照']);
  return option === undefined ? undefined : option === 0 ? 'gallery' : 'camera';
}

async function pickPictures(
  source: MediaPickSource | undefined,
  maxCount: number,
): Promise<File[]> {
  if (!source) return [];
  const items = await pickMedia(source, maxCount, 'image');
  return items.map(({ localUri }) => {
    const file = getLocalFile(localUri);
    releaseLocalFile(localUri);
    return file;
  });
}
