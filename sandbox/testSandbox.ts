import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll } from 'vitest';
import { PeltraService } from '#/proto/gen/peltra/peltra_pb';
import { type Sandbox, startSandbox } from './server.ts';
import { clientOf, logIn } from './testClient.ts';

/** Runs a sandbox with a new world: one for the calling file, or one for each test with `beforeEach`, `afterEach`. */
export function provideSandbox(before = beforeAll, after = afterAll) {
  let folder: string;
  let sandbox: Sandbox;

  before(async () => {
    folder = mkdtempSync(join(tmpdir(), 'peltra-sandbox-'));
    sandbox = await startSandbox({ port: 0, folder });
  });

  after(async () => {
    await sandbox.stop();
    rmSync(folder, { recursive: true });
  });

  return {
    get url() {
      return sandbox.url;
    },
    /** `clubId` is the club that the person acts for. */
    async enterAs(cellphone: string, clubId?: string) {
      const { sessionId } = await logIn(sandbox.url, cellphone);
      return clientOf(sandbox.url, PeltraService, sessionId, clubId);
    },
  };
}
