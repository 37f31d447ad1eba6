/*
 * Starts the sandbox and a Vite server in front of it, then sends one file through the whole
 * upload path: log in, ask for a signature, put the bytes at the signed URL, read them back. The
 * login and the signature request go to Vite's address, and an environment variable tells Vite's
 * side which port the sandbox got.
 */
import { createHash } from 'node:crypto';
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { createServer } from 'vite';
import { expect, onTestFinished, test, vi } from 'vitest';
import { PeltraService } from '#/proto/gen/peltra/peltra_pb';
import { startSandbox } from './server.ts';
import { clientOf, logIn } from './testClient.ts';

/** The development server is slow to start. */
const startTimeoutMs = 30_000;

test(
  'files can be uploaded and loaded through the development server',
  async () => {
    const folder = await mkdtemp(join(tmpdir(), 'peltra-dev-'));
    const sandbox = await startSandbox({ port: 0, folder });
    // The sandbox picks a free port, so its number is known only now. It must be set before
    // createServer, which loads the Vite configuration.
    vi.stubEnv('SANDBOX_PORT', new URL(sandbox.url).port);
    const vite = await createServer({ server: { port: 0, hmr: false }, logLevel: 'error' });
    // Registered before the first request, so that a failed expectation still closes both servers
    // and removes the folder.
    onTestFinished(async () => {
      await vite.close();
      await sandbox.stop();
      await rm(folder, { recursive: true });
      vi.unstubAllEnvs();
    });
    await vite.listen();
    // Vite's URL ends with a slash but an origin doesn't, so the comparison below would fail
    // without this.
    const address = vite.resolvedUrls?.local[0]?.replace(/\/$/, '') ?? '';

    const { sessionId } = await logIn(address, '13800000001');
    const file = new TextEncoder().encode('a file');
    const peltra = clientOf(address, PeltraService, sessionId);
    const { uploadUrl, objectUrl, headers } = await peltra.callCreateUploadSignature({
      contentLength: String(file.length),
      contentMd5: createHash('md5').update(file).digest('base64'),
      contentType: 'image/jpeg',
      scenario: 'comment',
    });
    // Uploads to the page's own host need no CORS preflight.
    expect(new URL(uploadUrl).origin).toBe(address);
    expect((await fetch(uploadUrl, { method: 'PUT', headers, body: file })).status).toBe(200);
    expect(await (await fetch(objectUrl)).text()).toBe('a file');
  },
  startTimeoutMs,
);
