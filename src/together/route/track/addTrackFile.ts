import { togetherClient } from '#/data/clients';
import { AppException, isRefusal } from '#/data/errors';
import { onceOnlyTimeoutMs } from '#/data/postRpc';
import { uploadFileToStorage } from '#/data/upload/uploadFileToStorage';
import { wrapAsViewState } from '#/data/viewState';
import { pickFiles } from '#/platform/media/filePicker';
import { tellChange } from '#/services/changes';
import { awaitViewStateWithToast } from '#/widgets/toast/awaitViewStateWithToast';
import { showLoadingWhile, showTextToast } from '#/widgets/toast/toasts';

const contentType = 'file/kml';

/** Uploads the track file of another app or a watch, and shows the result. Resolves with false if none was chosen. */
export async function addTrackFile(routeId: string): Promise<boolean> {
  const [file] = await pickFiles({ accept: '.kml' });
  if (!file) return false;
  const sending = wrapAsViewState(sendTrackFile(routeId, file));
  await awaitViewStateWithToast(showLoadingWhile('上传中...', sending), () =>
    showTextToast('上传成功'),
  );
  tellChange('route', routeId);
  return true;
}

async function sendTrackFile(routeId: string, file: File): Promise<void> {
  const { objectId } = await uploadFileToStorage(file, { scenario: 'route_media', contentType });
  const request = { routeId, objectId };
  try {
    await togetherClient().callUploadActivityFile(request, { timeoutMs: onceOnlyTimeoutMs });
  } catch (error) {
    if (isRefusal(error)) throw error;
    // The list doesn't show which file a workout comes from. Only the user can recognize it.
    throw new AppException('网络不太好，请先看看轨迹是不是已经在列表里', { cause: error });
  }
}
