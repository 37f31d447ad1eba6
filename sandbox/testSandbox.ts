import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll } from 'vitest';
import { PeltraService } from '#/proto/gen/peltra/peltra_pb';
import { openDatabase } from './records.ts';
import { type Sandbox, startSandbox } from './server.ts';
import { clientOf, logIn } from './testClient.ts';
import { createWorld } from './world/index.ts';

/**
 * Runs a sandbox with a new world: one for the calling file, or one for each test with `beforeEach`, `afterEach`. With an
 * `age`, its first start was that long ago.
 */
export function provideSandbox(before = beforeAll, after = afterAll, age = 0) {
  let folder: string;
  let sandbox: Sandbox;

  before(async () => {
    folder = mkdtempSync(join(tmpdir(), 'peltra-sandbox-'));
    if (age) openDatabase(folder, createWorld, Date.now() - age);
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
    get showcase() {
      return sandbox.showcase;
    },
    /** `clubId` is the club that the person acts for. */
    async enterAs(cellphone: string, clubId?: string) {
      const { sessionId } = await logIn(sandbox.url, cellphone);
      return clientOf(sandbox.url, PeltraService, sessionId, clubId);
    },
  };
}
