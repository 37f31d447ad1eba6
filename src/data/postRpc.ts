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
  /** How long the backend may keep silent; 10 seconds when absent. */
  timeoutMs?: number;
  /** The club that the call is for, whatever the current one is. */
  clubId?: string | undefined;
}

const defaultTimeoutMs = 10_000;
/**
 * A timeout for what must not happen twice, such as a payment: an earlier one would call it failed while
 * it may still happen, and people would try again.
 */
export const maxOnceOnlyMs = 60_000;
/** Browsers don't tell how far a message has left the phone, and the backend is silent until it has it whole. */
const slowestLineBytesPerMs = 4;

/** The one way to the backend: a POST with a message, answered by a message. */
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
    const isSessionOver = answer.status === 401 && token && (await channel.onSessionExpired(token));
    throw isSessionOver ? newSessionExpiredError(answer) : errorOfAnswer(answer);
  }
  try {
    return decodeMessage(method.output, answer.bytes);
  } catch (cause) {
    // A hotel's log-in page answers every call with 200, for example.
    throw new AppException('收到的数据无法识别，请检查网络后重试', { cause });
  }
}

interface Answer {
  status: number;
  headers: Record<string, string>;
  bytes: Uint8Array;
}

/**
 * The limit runs anew with every sign of life, so that a long answer on a slow line arrives. It begins
 * when the message has had the time to get there.
 */
async function exchange(
  url: string,
  { body, headers }: { body: Uint8Array<ArrayBuffer>; headers: Headers },
  timeoutMs: number,
): Promise<Answer> {
  const abort = new AbortController();
  let timer: ReturnType<typeof setTimeout> | undefined;
  const expectLife = (sendingMs = 0) => {
    clearTimeout(timer);
    const end = () => abort.abort(new Error(`silent for ${timeoutMs} ms`));
    timer = setTimeout(end, sendingMs + timeoutMs);
  };
  try {
    expectLife(body.length / slowestLineBytesPerMs);
    const response = await fetch(url, {
      method: 'POST',
      body,
      headers,
      credentials: 'omit',
      cache: 'no-store',
      signal: abort.signal,
    });
    expectLife();
    return {
      status: response.status,
      headers: Object.fromEntries(response.headers),
      bytes: await readBytes(response, () => expectLife()),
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

/** By hand: a `Blob` holds the page up until the browser has heard of it. */
function joinBytes(chunks: readonly Uint8Array[]): Uint8Array {
  const bytes = new Uint8Array(chunks.reduce((length, chunk) => length + chunk.length, 0));
  let end = 0;
  for (const chunk of chunks) {
    bytes.set(chunk, end);
    end += chunk.length;
  }
  return bytes;
}

/** Scripts can't name the browser anew and headers hold Latin letters only: so a second, encoded one. */
function toHeaders(channel: RpcChannel, clubId: string | undefined): Headers {
  const { 'User-Agent': userAgent = '', ...others } = channel.headers;
  const headers = new Headers(others);
  headers.set('X-Peltra-User-Agent', encodeURIComponent(userAgent));
  if (clubId) headers.set(clubIdHeader, clubId);
  headers.set('Content-Type', 'application/protobuf');
  return headers;
}

function newSessionExpiredError({ status, headers }: Answer): ApiCallError {
  return new ApiCallError(status, headers, ErrorCode.sessionExpired, '登录已失效，请重新登录');
}

function errorOfAnswer({ status, headers, bytes }: Answer): ApiCallError {
  const { code, msg } = parseErrorBody(bytes);
  const message = typeof msg === 'string' && msg.trim() ? msg : '服务器异常';
  return new ApiCallError(status, headers, String(code ?? ErrorCode.server), message);
}

/** Empty when a gateway in between has answered with a page of its own. */
function parseErrorBody(bytes: Uint8Array): { code?: unknown; msg?: unknown } {
  try {
    return Object(JSON.parse(new TextDecoder().decode(bytes)));
  } catch {
    return {};
  }
}
