import type { MessageInitShape } from '@bufbuild/protobuf';
import { readMd5 } from '#/platform/media/checksum';
import { type PixelSize, readImageFileSize } from '#/platform/media/pictures';
import type { VideoInfoSchema } from '#/proto/gen/peltra/common_pb';
import { CreateUploadSignatureRequest_Type, UploadType } from '#/proto/gen/peltra/upload_pb';
import { peltraClient } from '../clients';
import { AppException } from '../errors';
import { putFileToStorage, type TransferOptions } from './putFileToStorage';

export type UploadScenario =
  | 'avatar'
  | 'post'
  | 'comment'
  | 'verify_id_card'
  | 'verify_license'
  | 'route_media'
  | 'club_album'
  | 'questionnaire';

export interface StorageUpload extends TransferOptions {
  scenario: UploadScenario;
  /** The type of the file by default. */
  contentType?: string;
  /** Only for pictures. Read from the file by default. */
  imageSize?: PixelSize;
  /** Set for a video. */
  videoInfo?: MessageInitShape<typeof VideoInfoSchema>;
}

export interface UploadResult {
  remoteUrl: string;
  objectId: string;
  fileSize: number;
  /** MD5 in Base64. */
  checksum: string;
}

/** Uploads a file to the object storage. Other calls refer to it by its id or URL. */
export async function uploadFileToStorage(
  file: File,
  { scenario, contentType = file.type, imageSize, videoInfo, ...transfer }: StorageUpload,
): Promise<UploadResult> {
  transfer.signal?.throwIfAborted();
  const isPicture = contentType.startsWith('image/');
  const checksum = await readMd5(file);
  const signature = await peltraClient().callCreateUploadSignature({
    contentLength: String(file.size),
    contentMd5: checksum,
    contentType,
    filename: file.name,
    scenario,
    uploadType: videoInfo ? UploadType.VIDEO : isPicture ? UploadType.IMAGE : UploadType.FILE,
    signatureType: CreateUploadSignatureRequest_Type.PRE_SIGNED_URL,
    mediaChoice: videoInfo
      ? { case: 'videoInfo', value: videoInfo }
      : isPicture
        ? await describeImage(file, imageSize)
        : undefined,
  });
  const { uploadUrl, objectUrl, objectId, choice } = signature;
  // Without this check the file would be sent to the app's own URL, which may answer with 200.
  if (!uploadUrl) throw new AppException('上传文件失败');
  const headers = new Headers(signature.headers);
  const formData = choice.case === 'postPolicy' ? choice.value.formData : {};
  for (const [name, value] of Object.entries(formData)) headers.set(name, value);
  headers.set('contentType', contentType);
  headers.set('Content-Type', contentType);

  await putFileToStorage(file, uploadUrl, headers, transfer);
  return { remoteUrl: objectUrl, objectId, fileSize: file.size, checksum };
}

/** Undefined when the browser can't decode the picture: the size is optional. */
async function describeImage(file: File, givenSize: PixelSize | undefined) {
  const size = givenSize ?? (await readImageFileSize(file).catch(() => undefined));
  if (!size) return undefined;
  const value = { widthPx: Math.trunc(size.width), heightPx: Math.trunc(size.height) };
  return { case: 'imageInfo' as const, value };
}
