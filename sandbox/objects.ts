import { createHash } from 'node:crypto';
import { createReadStream, mkdirSync } from 'node:fs';
import { writeFile } from 'node:fs/promises';
import type { IncomingMessage } from 'node:http';
import { join } from 'node:path';
import { ApiError } from './call.ts';
import { jsonReply, notFound, type Reply, readBody } from './reply.ts';
import type { WorldDatabase } from './world/index.ts';

/** The files that people have sent, and the door through which they come. */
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
    if (!upload || upload.isStored || upload.key !== key || upload.expiresAt < Date.now()) {
      throw new ApiError(403, 'BAD_SIGNATURE', '上传地址无效或已过期');
    }
    const content = await readBody(request, upload.contentLength);
    const checksum = createHash('md5').update(content).digest('base64');
    if (content.length !== upload.contentLength || checksum !== upload.contentMd5) {
      throw new ApiError(400, 'BAD_CONTENT', '文件内容和申请上传时的不一致');
    }
    await writeFile(join(this.folder, id), content);
    this.uploads.put({ ...upload, isStored: true });
    return jsonReply(200, { objectId: id });
  }

  send(id: string): Reply {
    const upload = this.uploads.get(id);
    if (!upload?.isStored) return notFound();
    const isMedia = /^(image|video|audio)\//.test(upload.contentType);
    return {
      status: 200,
      headers: {
        'Content-Type': isMedia ? upload.contentType : 'application/octet-stream',
        'Content-Length': String(upload.contentLength),
        'Content-Disposition': isMedia ? 'inline' : 'attachment',
        // Whatever somebody has sent, it runs no script here.
        'Content-Security-Policy': "default-src 'none'; style-src 'unsafe-inline'; sandbox",
        'Cache-Control': 'public, max-age=31536000, immutable',
      },
      body: createReadStream(join(this.folder, id)),
    };
  }
}
