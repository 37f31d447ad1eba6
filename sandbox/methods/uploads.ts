/*
 * Prepares the upload of a file: it notes the announced size, type and checksum under a new id and
 * answers with the links for it. No content passes through here, so the record starts with
 * isStored false. Its key is part of the upload link but not of objectUrl.
 */
import { randomBytes, randomUUID } from 'node:crypto';
import { PeltraService } from '#/proto/gen/peltra/peltra_pb';
import { ApiError } from '../call.ts';
import { implement } from '../rpc.ts';
import { hours } from '../world/time.ts';

const maxUploadBytes = 200_000_000;

export const uploadMethods = implement(PeltraService, {
  createUploadSignature(request, call) {
    const contentLength = Number(request.contentLength);
    // A size of exactly 200,000,000 bytes is still accepted.
    if (contentLength <= 0 || contentLength > maxUploadBytes) {
      throw new ApiError(400, 'BAD_FILE_SIZE', '文件是空的，或者太大了');
    }
    // Not all kinds of media have a width and height. The "in" checks below store 0 for those
    // without.
    const { value: media } = request.mediaChoice;
    const upload = call.database.uploads.put({
      id: randomUUID(),
      ownerId: call.person.id,
      key: randomBytes(24).toString('base64url'),
      expiresAt: Date.now() + hours(1),
      contentType: request.contentType,
      contentLength,
      contentMd5: request.contentMd5,
      isStored: false,
      width: media && 'widthPx' in media ? media.widthPx : 0,
      height: media && 'heightPx' in media ? media.heightPx : 0,
    });
    const objectUrl = call.link(`/objects/${upload.id}`);
    return {
      objectId: upload.id,
      objectUrl,
      uploadUrl: `${objectUrl}?key=${upload.key}`,
      choice: { case: 'preSigned', value: {} },
      headers: { 'Content-MD5': upload.contentMd5 },
    };
  },
});
