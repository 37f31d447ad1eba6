/*
 * Gives tests typed access to a sandbox over real HTTP: generic service calls, file uploads and
 * the login by SMS. A login first requests a challenge token and then answers it with a code; the
 * session id in the reply is the token for later clients.
 */
import { createHash } from 'node:crypto';
import { type DescService, toBinary } from '@bufbuild/protobuf';
import { createServiceClient, type UnaryCall } from '#/proto/createServiceClient';
import { decodeMessage } from '#/proto/decodeMessage';
import { AuthService, SmsVerificationType } from '#/proto/gen/peltra/auth_pb';
import type { PeltraService } from '#/proto/gen/peltra/peltra_pb';
import { smsCode } from './methods/auth.ts';

/** Calls a running sandbox as the app does. Throws refusals with their status, code and message. */
export function clientOf<Service extends DescService>(
  url: string,
  service: Service,
  token = '',
  clubId = '',
) {
  // Requests and replies are binary protobuf, but a refusal has a JSON body. Its fields are thrown
  // together with the status as a plain object, not an `Error`, so tests match it with
  // `toMatchObject`.
  const call: UnaryCall<never> = async (method, request) => {
    const response = await fetch(`${url}/api/${method.parent.typeName}/${method.name}`, {
      method: 'POST',
      headers: { Authorization: token, 'X-PELTRA-CLUB-ID': clubId },
      body: toBinary(method.input, request) as Uint8Array<ArrayBuffer>,
    });
    if (!response.ok) throw { status: response.status, ...((await response.json()) as object) };
    return decodeMessage(method.output, new Uint8Array(await response.arrayBuffer()));
  };
  return createServiceClient(async () => service, call);
}

/** Returns the id of the uploaded file. */
export async function sendFile(
  peltra: ReturnType<typeof clientOf<typeof PeltraService>>,
  content: string,
  contentType: string,
): Promise<string> {
  // Length, hash and upload must all use the same bytes. The string's length would be too small
  // for text outside ASCII.
  const bytes = Buffer.from(content);
  const { uploadUrl, objectId } = await peltra.callCreateUploadSignature({
    contentLength: String(bytes.length),
    contentMd5: createHash('md5').update(bytes).digest('base64'),
    contentType,
  });
  await fetch(uploadUrl, { method: 'PUT', body: bytes });
  return objectId;
}

export async function requestCode(
  url: string,
  cellphone: string,
  type = SmsVerificationType.REGISTER_LOGIN,
) {
  const request = { cellphone, type };
  return (await clientOf(url, AuthService).callGetSMSVerificationCode(request)).challengeToken;
}

/**
 * Separate from `logIn`, so that a caller can choose the code it sends. The token must come from
 * `requestCode`.
 */
export const answerCode = (url: string, challengeToken: string, verifyCode: string) =>
  clientOf(url, AuthService).callLogin({
    choice: { case: 'sms', value: { challengeToken, verifyCode } },
  });

export const logIn = async (url: string, cellphone: string) =>
  answerCode(url, await requestCode(url, cellphone), smsCode);
