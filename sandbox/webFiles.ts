import { createHash } from 'node:crypto';
import { readFile } from 'node:fs/promises';
import type { IncomingHttpHeaders } from 'node:http';
import { extname, join, normalize } from 'node:path';
import { promisify } from 'node:util';
import { brotliCompress, constants } from 'node:zlib';
import type { Reply } from './reply.ts';

const contentTypes: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json; charset=utf-8',
  '.webmanifest': 'application/manifest+json; charset=utf-8',
  '.svg': 'image/svg+xml; charset=utf-8',
  '.wasm': 'application/wasm',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.webp': 'image/webp',
  '.ico': 'image/x-icon',
};
const compressible = /^text\/|json|svg|wasm/;

interface WebFile {
  content: Buffer;
  compressed: Buffer | undefined;
  type: string;
  tag: string;
}

const compress = promisify(brotliCompress);

/** Files that never change, by path. All sandboxes of a process share them, since each journey starts a new one. */
const cache = new Map<string, WebFile>();

/** Serves the files of a folder. */
export class WebFiles {
  constructor(
    private readonly folder: string,
    /** Security headers for all files. */
    private readonly guardHeaders: Record<string, string>,
  ) {}

  async send(path: string, requestHeaders: IncomingHttpHeaders): Promise<Reply | undefined> {
    // Names with a hash of the content.
    const neverChanges = path.startsWith('/assets/');
    // Normalising an absolute path removes all "..", so it can't leave the folder.
    const name = join(this.folder, normalize(path));
    const file = cache.get(name) ?? (await readWebFile(name));
    if (!file) return undefined;
    if (neverChanges) cache.set(name, file);

    const headers = {
      'Content-Type': file.type,
      ...this.guardHeaders,
      'Cache-Control': neverChanges ? 'public, max-age=31536000, immutable' : 'no-cache',
      ETag: file.tag,
      Vary: 'Accept-Encoding',
    };
    if (requestHeaders['if-none-match'] === file.tag) return { status: 304, headers };
    const takesBrotli = /\bbr\b/.test(String(requestHeaders['accept-encoding']));
    if (!file.compressed || !takesBrotli) return { status: 200, headers, body: file.content };
    return {
      status: 200,
      headers: { ...headers, 'Content-Encoding': 'br' },
      body: file.compressed,
    };
  }
}

async function readWebFile(file: string): Promise<WebFile | undefined> {
  const content = await readFile(file).catch(() => undefined);
  if (!content) return undefined;
  const type = contentTypes[extname(file)] ?? 'application/octet-stream';
  // The best quality takes ten times as long and saves two per cent.
  const quality = { params: { [constants.BROTLI_PARAM_QUALITY]: 5 } };
  return {
    content,
    compressed: compressible.test(type) ? await compress(content, quality) : undefined,
    type,
    tag: `"${createHash('sha1').update(content).digest('base64url')}"`,
  };
}
