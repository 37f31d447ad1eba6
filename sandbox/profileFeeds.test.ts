/*
 * Runs a sandbox server on a temporary folder and calls it as a logged-in person. One test walks
 * through the pages of past campaigns, the other requests a profile card as an image. Both share
 * the server, which starts before the first test and is removed after the last.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { create } from '@bufbuild/protobuf';
import { timestampMs } from '@bufbuild/protobuf/wkt';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { ListCampaignsByParticipantIdRequestSchema } from '#/proto/gen/peltra/campaign_reading_pb';
import { PeltraService } from '#/proto/gen/peltra/peltra_pb';
import { GetScreenShotRequestSchema, ScreenshotType } from '#/proto/gen/peltra/upload_pb';
import { type Sandbox, startSandbox } from './server.ts';
import { clientOf, logIn } from './testClient.ts';

let folder: string;
let sandbox: Sandbox;

beforeAll(async () => {
  folder = mkdtempSync(join(tmpdir(), 'peltra-profile-feeds-'));
  // Port 0 lets the system choose a free port, so the tests use `sandbox.url` for the address.
  sandbox = await startSandbox({ port: 0, folder });
});

afterAll(async () => {
  // The server has to stop before its folder is deleted.
  await sandbox.stop();
  rmSync(folder, { recursive: true });
});

async function enter() {
  const { sessionId } = await logIn(sandbox.url, '13800000002');
  return clientOf(sandbox.url, PeltraService, sessionId);
}

test('lists each past campaign of a person once, newest first', async () => {
  const peltra = await enter();
  const posts: string[] = [];
  const starts: number[] = [];
  let cursor = '';
  do {
    // Pages of two make the list span several requests, so a repeated or misplaced item at a page
    // border would be noticed. An empty cursor starts the list and also ends it.
    const request = { pagination: { cursor, limit: 2 } };
    const { items, nextCursor } = await peltra.callListCampaignsByParticipantId(
      create(ListCampaignsByParticipantIdRequestSchema, request),
    );
    for (const { post } of items) {
      posts.push(post?.id ?? '');
      starts.push(post?.startTime ? timestampMs(post.startTime) : 0);
    }
    cursor = nextCursor;
  } while (cursor);
  expect(posts.length).toBeGreaterThan(2);
  expect(new Set(posts).size).toBe(posts.length);
  // `toSorted` returns a copy; sorting in place would compare the list with itself.
  expect(starts).toEqual(starts.toSorted((first, second) => second - first));
  expect(starts[0]).toBeLessThanOrEqual(Date.now());
});

test('draws the card of a person with special characters in their name', async () => {
  const peltra = await enter();
  const data = { nickname: '<小满> & Co', avatar: '', props: '["要去哪里玩？","a<b"]' };
  const { pic } = await peltra.callGetScreenShot(
    create(GetScreenShotRequestSchema, { type: ScreenshotType.PROFILE, data }),
  );
  // These three bytes open a JPEG. Unescaped, the name would break the SVG and no image would come
  // back.
  expect([...pic.slice(0, 3)]).toEqual([0xff, 0xd8, 0xff]);
});
