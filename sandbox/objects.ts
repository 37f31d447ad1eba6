/*
 * Keeps uploaded files on disk and serves them back, while the database holds one record per file
 * with its type, length and owner. A file gets in by two ways: receive fills an upload announced
 * earlier, after checking it against that record, and store writes content at once under a new
 * random id. Either way the file is named by its id and its record ends with isStored set, which
 * send requires before it hands the file to sendFile.
 */
import { createHash, randomBytes } from 'node:crypto';
import { createReadStream, mkdirSync } from 'node:fs';
import { readFile, writeFile } from 'node:fs/promises';
import type { IncomingMessage } from 'node:http';
import { join } from 'node:path';
import { ApiError } from './call.ts';
import { jsonReply, notFound, type Reply, readBody } from './reply.ts';
import type { WorldDatabase } from './world/index.ts';

/** Uploaded files. */
export class ObjectStore {
  private readonly folder: string;

  constructor(
    folder: string,
    private readonly uploads: WorldDatabase['uploads'],
  ) {
    this.folder = join(folder, 'objects');
    mkdirSync(this.folder, { recursive: true });
  }

  async receive(id: string, key: string | null, request: IncomingMessage): Promise<Reply> {
    const upload = this.uploads.get(id);
    // The same refusal covers an unknown id, a second upload to the same id, a wrong or missing
    // key and a late request. It comes before the body is read.
    if (!upload || upload.isStored || upload.key !== key || upload.expiresAt < Date.now()) {
      throw new ApiError(403, 'BAD_SIGNATURE', '上传地址无效或已过期');
    }
    const content = await readBody(request, upload.contentLength);
    // The checksum is compared in base64, so contentMd5 must be recorded in that form and not in
    // hex.
    const checksum = createHash('md5').update(content).digest('base64');
    if (content.length !== upload.contentLength || checksum !== upload.contentMd5) {
      throw new ApiError(400, 'BAD_CONTENT', '文件内容和申请上传时的不一致');
    }
    // The file is written before the record changes. If writing fails, the upload stays open and
    // send doesn't offer a broken file.
    await writeFile(join(this.folder, id), content);
    this.uploads.put({ ...upload, isStored: true });
    return jsonReply(200, { objectId: id });
  }

  /** Stores a file without a signed URL. Returns its path, which is random, so nobody can guess it. */
  async store(content: Buffer, contentType: string, ownerId: string): Promise<string> {
    const id = randomBytes(24).toString('base64url');
    await writeFile(join(this.folder, id), content);
    // Since isStored is already set, receive refuses this id, so nothing can be uploaded over the
    // file.
    this.uploads.put({
      id,
      ownerId,
      key: '',
      expiresAt: 0,
      contentType,
      contentLength: content.length,
      contentMd5: '',
      isStored: true,
      width: 0,
      height: 0,
    });
    return `/objects/${id}`;
  }

  read(id: string): Promise<Buffer> {
    return readFile(join(this.folder, id));
  }

  send(id: string, range?: string): Reply {
    const upload = this.uploads.get(id);
    if (!upload?.isStored) return notFound();
    const { contentType, contentLength } = upload;
    return sendFile({ file: join(this.folder, id), contentType, contentLength }, range);
  }
}

/** Supports ranges: without them, players can't seek. */
export function sendFile(
  {
    file,
    contentType,
    contentLength,
  }: Record<'file' | 'contentType', string> & { contentLength: number },
  range = '',
): Reply {
  const isMedia = /^(image|video|audio)\//.test(contentType);
  const part = readRange(range, contentLength);
  const { start, end } = part ?? { start: 0, end: contentLength - 1 };
  // A start beyond the end of the file arrives here: with 1000 bytes, "bytes=1200-" gives start
  // 1200 and end 999.
  if (start > end) return { status: 416, headers: { 'Content-Range': `bytes */${contentLength}` } };
  return {
    status: part ? 206 : 200,
    headers: {
      'Content-Type': isMedia ? contentType : 'application/octet-stream',
      'Content-Length': String(end - start + 1),
      ...(part && { 'Content-Range': `bytes ${start}-${end}/${contentLength}` }),
      'Accept-Ranges': 'bytes',
      // An uploaded drawing with a link must not open as a page of this server.
      'Content-Disposition': 'attachment',
      // Uploaded files must not run scripts here.
      'Content-Security-Policy': "default-src 'none'; style-src 'unsafe-inline'; sandbox",
      'Cache-Control': 'public, max-age=31536000, immutable',
    },
    body: createReadStream(file, { start, end }),
  };
}

/** Reads "bytes=100-199", "bytes=100-" or "bytes=-100". Other ranges are ignored. */
function readRange(text: string, length: number): { start: number; end: number } | undefined {
  // For a file of 1000 bytes, "bytes=900-" gives 900 to 999, "bytes=100-5000" is cut to 100 to
  // 999, and "bytes=-100" takes the last 100 bytes. Both ends are inclusive. The groups stay
  // strings until here, so the "0" in "bytes=0-" counts as given.
  const [, from = '', to = ''] = /^bytes=(\d*)-(\d*)$/.exec(text) ?? [];
  if (from) return { start: Number(from), end: Math.min(Number(to || length), length - 1) };
  return to ? { start: Math.max(length - Number(to), 0), end: length - 1 } : undefined;
}
