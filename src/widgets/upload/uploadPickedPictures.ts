import type { UploadResult, UploadScenario } from '#/data/upload/uploadFileToStorage';
import { describeRpcError } from '#/data/viewState';
import { getLocalFile, releaseLocalFile } from '#/platform/media/localFiles';
import { showActionSheet } from '../sheet/actionSheet';
import { hideLoadingToast, showLoadingToast, showTextToast } from '../toast/toasts';
import { type MediaPickSource, pickMedia } from './pickMedia';
import { uploadImageFile } from './uploadMedia';

interface UploadPickedPicturesOptions {
  /** Cancels the uploads, for instance when the page closes. */
  signal: AbortSignal;
  /** If undefined, an action sheet asks the user. */
  source?: MediaPickSource;
  maxCount?: number;
  /** Called when the user has chosen pictures and the uploads begin. */
  onStart?: () => void;
}

/** Only a fallback: the toast is hidden after the uploads, and an upload without progress fails much earlier. */
const maxToastMs = 600_000;

/**
 * Lets the user choose or take pictures and uploads them. Resolves with the successful uploads in the chosen order, or
 * with none if the user cancels. Shows a toast for failures.
 */
export async function uploadPickedPictures(
  scenario: UploadScenario,
  { signal, source, maxCount = 1, onStart }: UploadPickedPicturesOptions,
): Promise<UploadResult[]> {
  const files = await pickPictures(source ?? (await askForSource()), maxCount);
  if (files.length === 0 || signal.aborted) return [];
  onStart?.();
  showLoadingToast({ message: '上传中...', duration: maxToastMs });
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
