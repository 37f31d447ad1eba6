import type { IncomingMessage } from 'node:http';
import type { Readable } from 'node:stream';
import { ApiError } from './call.ts';

export interface Reply {
  status: number;
  headers?: Record<string, string>;
  body?: string | Uint8Array | Readable;
}

export const jsonReply = (status: number, value: unknown): Reply => ({
  status,
  headers: { 'Content-Type': 'application/json; charset=utf-8', 'Cache-Control': 'no-store' },
  body: JSON.stringify(value),
});

/**
 * For links to the sandbox. A page on https can't load files from http, so a proxy must name its scheme. Of several
 * proxies, the first one counts, and some say "wss" for WebSockets.
 */
export function originOf({ headers }: Pick<IncomingMessage, 'headers'>): string {
  const isSecure = /^(https|wss)\b/.test(String(headers['x-forwarded-proto']));
  return `${isSecure ? 'https' : 'http'}://${headers.host}`;
}

export const notFound = (): Reply => jsonReply(404, { code: 'NOT_FOUND', msg: '没有找到' });

export async function readBody(request: IncomingMessage, limit = 10_000_000): Promise<Buffer> {
  const chunks: Buffer[] = [];
  let length = 0;
  // Keep the connection open after a body that is too long: the sender waits for the answer.
  const incoming: AsyncIterable<Buffer> = request.iterator({ destroyOnReturn: false });
  for await (const chunk of incoming) {
    length += chunk.length;
    if (length > limit) throw new ApiError(413, 'TOO_LARGE', '内容太大了');
    chunks.push(chunk);
  }
  return Buffer.concat(chunks);
}

/** The fields are untrusted. */
export async function readJson(request: IncomingMessage, limit?: number) {
  return parseJson(await readBody(request, limit));
}

export function parseJson(body: Buffer) {
  try {
    const value: unknown = JSON.parse(String(body));
    // biome-ignore lint/suspicious/noExplicitAny: each reader knows the fields that it asks for
    if (typeof value === 'object' && value !== null) return value as any;
  } catch {
    // Handled by the throw below.
  }
  throw new ApiError(400, 'NO_JSON', '内容的格式不对');
}
