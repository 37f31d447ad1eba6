import { togetherClient } from '#/data/clients';
import { uploadFileToStorage } from '#/data/upload/uploadFileToStorage';
import { wrapAsViewState } from '#/data/viewState';
import { pickFiles } from '#/platform/media/filePicker';
import type { UploadActivityFileResponse } from '#/proto/gen/together_pb';
import { tellChange } from '#/services/changes';
import { awaitViewStateWithToast } from '#/widgets/toast/awaitViewStateWithToast';
import { showLoadingWhile, showTextToast } from '#/widgets/toast/toasts';

const contentType = 'file/kml';

/** Adds a walk that another app or a watch has recorded to the route. True when it is there. */
export async function addTrackFile(routeId: string): Promise<boolean> {
  const [file] = await pickFiles({ accept: '.kml' });
  if (!file) return false;
  const sending = wrapAsViewState(sendTrackFile(routeId, file));
  const { state } = await awaitViewStateWithToast(showLoadingWhile('上传中...', sending), () => {
    showTextToast('上传成功');
    tellChange('route', routeId);
  });
  return state === 'success';
}

async function sendTrackFile(routeId: string, file: File): Promise<UploadActivityFileResponse> {
  const { objectId } = await uploadFileToStorage(file, { scenario: 'route_media', contentType });
  return togetherClient().callUploadActivityFile({ routeId, objectId });
}
