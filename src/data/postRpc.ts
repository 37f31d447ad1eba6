import {
  type DescMessage,
  type DescMethodUnary,
  type MessageShape,
  toBinary,
} from '@bufbuild/protobuf';
import { decodeMessage } from '#/proto/decodeMessage';
import { ApiCallError, AppException, ErrorCode, newNetworkError } from './errors';
import { clubIdHeader, type RpcChannel } from './requestContext';

export interface RpcCallOptions {
  /** How long the backend may be silent; 10 seconds by default. */
  timeoutMs?: number;
  /** The club that the call is for, if not the current one. */
  clubId?: string | undefined;
}

const defaultTimeoutMs = 10_000;
/**
 * The timeout for calls that must not happen twice, such as a payment. With a shorter one the app would report a
 * failure while the call may still succeed, and people would try again.
 */
export const onceOnlyTimeoutMs = 60_000;
/** The slowest usable upload. Browsers don't report upload progress here, so larger messages get a longer timeout. */
const minBytesPerMs = 4;

/** All calls to the backend go through here: a POST with a message, answered by a message. */
export async function postRpc<Input extends DescMessage, Output extends DescMessage>(
  channel: RpcChannel,
  method: DescMethodUnary<Input, Output>,
  request: MessageShape<Input>,
  { timeoutMs = defaultTimeoutMs, clubId }: RpcCallOptions = {},
): Promise<MessageShape<Output>> {
  const url = `${channel.urlPrefix}.${method.parent.name}/${method.name}`;
  const body = toBinary(method.input, request) as Uint8Array<ArrayBuffer>;
  const answer = await exchange(url, { body, headers: toHeaders(channel, clubId) }, timeoutMs);
  if (answer.status < 200 || answer.status > 299) {
    const { Authorization: token } = channel.headers;
    const isRefused = answer.status === 401 && token;
    const sessionEnd = isRefused ? await channel.onSessionExpired(token) : undefined;
    throw sessionEnd ? newSessionExpiredError(answer, sessionEnd) : errorOfAnswer(answer);
  }
  try {
    return decodeMessage(method.output, answer.bytes);
  } catch (cause) {
    // Captive portals, such as a hotel's log-in page, answer every call with 200.
    throw new AppException('收到的数据无法识别，请检查网络后重试', { cause });
  }
}

interface Answer {
  status: number;
  headers: Record<string, string>;
  bytes: Uint8Array;
}

/**
 * Each received chunk restarts the timeout, so that a long answer on a slow connection arrives. At first, the time for
 * the upload is added.
 */
async function exchange(
  url: string,
  { body, headers }: { body: Uint8Array<ArrayBuffer>; headers: Headers },
  timeoutMs: number,
): Promise<Answer> {
  const abort = new AbortController();
  let timer: ReturnType<typeof setTimeout> | undefined;
  const restartTimeout = (sendingMs = 0) => {
    clearTimeout(timer);
    const end = () => abort.abort(new Error(`silent for ${timeoutMs} ms`));
    timer = setTimeout(end, sendingMs + timeoutMs);
  };
  try {
    restartTimeout(body.length / minBytesPerMs);
    const response = await fetch(url, {
      method: 'POST',
      body,
      headers,
      credentials: 'omit',
      cache: 'no-store',
      signal: abort.signal,
    });
    restartTimeout();
    return {
      status: response.status,
      headers: Object.fromEntries(response.headers),
      bytes: await readBytes(response, () => restartTimeout()),
    };
  } catch (error) {
    throw newNetworkError(error);
  } finally {
    clearTimeout(timer);
  }
}

async function readBytes(response: Response, onChunk: () => void): Promise<Uint8Array> {
  const chunks: Uint8Array[] = [];
  const reader = response.body?.getReader();
  for (let part = await reader?.read(); part && !part.done; part = await reader?.read()) {
    chunks.push(part.value);
    onChunk();
  }
  return joinBytes(chunks);
}

/** Faster than with a `Blob`, which blocks the page until the browser's main process has registered it. */
function joinBytes(chunks: readonly Uint8Array[]): Uint8Array {
  const bytes = new Uint8Array(chunks.reduce((length, chunk) => length + chunk.length, 0));
  let end = 0;
  for (const chunk of chunks) {
    bytes.set(chunk, end);
    end += chunk.length;
  }
  return bytes;
}

/** Scripts can't set `User-Agent`, and headers hold Latin letters only: a header of our own carries it encoded. */
function toHeaders(channel: RpcChannel, clubId: string | undefined): Headers {
  const { 'User-Agent': userAgent = '', ...others } = channel.headers;
  const headers = new Headers(others);
  headers.set('X-Peltra-User-Agent', encodeURIComponent(userAgent));
  if (clubId) headers.set(clubIdHeader, clubId);
  headers.set('Content-Type', 'application/protobuf');
  return headers;
}

function newSessionExpiredError({ status, headers }: Answer, message: string): ApiCallError {
  return new ApiCallError(status, headers, ErrorCode.sessionExpired, message);
}

function errorOfAnswer({ status, headers, bytes }: Answer): ApiCallError {
  const { code, msg } = parseErrorBody(bytes);
  const message = typeof msg === 'string' && msg.trim() ? msg : '服务器异常';
  return new ApiCallError(status, headers, String(code ?? ErrorCode.server), message);
}

/** Empty when the body isn't JSON, such as the error page of a gateway. */
function parseErrorBody(bytes: Uint8Array): { code?: unknown; msg?: unknown } {
  try {
    return Object(JSON.parse(new TextDecoder().decode(bytes)));
  } catch {
    return {};
  }
}
