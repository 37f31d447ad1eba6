/*
 * Tests the sandbox from outside, through real HTTP requests and the generated clients. Each test
 * starts with its own server on a free port and its own temporary folder, so no state passes from
 * one test to the next. Tests that restart the server assign the new one to `sandbox`, because the
 * clean-up stops whatever that variable holds. They must also read `sandbox.url` again, since the
 * port can change.
 */
import { createHash } from 'node:crypto';
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { AuthService, SmsVerificationType } from '#/proto/gen/peltra/auth_pb';
import { PeltraService } from '#/proto/gen/peltra/peltra_pb';
import { GenderOfPeltra } from '#/proto/gen/peltra/person_pb';
import { PetService } from '#/proto/gen/pet_pb';
import type { Call } from './call.ts';
import { answerCall, collectEndpoints } from './rpc.ts';
import { type Sandbox, startSandbox } from './server.ts';
import { answerCode, clientOf, logIn, requestCode } from './testClient.ts';

const organiser = '13800000001';

let folder: string;
let sandbox: Sandbox;

beforeEach(async () => {
  folder = mkdtempSync(join(tmpdir(), 'peltra-sandbox-'));
  sandbox = await startSandbox({ port: 0, folder });
});

afterEach(async () => {
  await sandbox.stop();
  // The server uses this folder while it runs, so the removal waits for the stop.
  rmSync(folder, { recursive: true });
});

test('an organiser logs in and finds the clubs and what waits there', async () => {
  const { sessionId, profile } = await logIn(sandbox.url, organiser);
  const peltra = clientOf(sandbox.url, PeltraService, sessionId);

  const { stuffClubs } = await peltra.callListStuffClubs({ stuffId: profile?.id });
  expect(stuffClubs).toHaveLength(2);

  const club = await peltra.callGetClubInfo({ clubId: stuffClubs[0]?.clubId });
  expect(club.profile?.nickname).toBe(stuffClubs[0]?.name);
  expect(club.memberCount).toBeGreaterThan(20);

  const { items } = await peltra.callListClubMessageSummary();
  // The order matters: messages wait in the first club and none in the second.
  expect(items.map(({ messageCount }) => messageCount > 0)).toEqual([true, false]);
});

test('a new user completes the profile with an uploaded picture, and a restart keeps it', async () => {
  const { sessionId, profile, isNewUser } = await logIn(sandbox.url, '19912345678');
  expect(isNewUser).toBe(true);
  expect(profile).toMatchObject({ nickname: '', avatarUrl: '' });
  expect(profile?.gender).toBe(GenderOfPeltra.GENDER_UNSPECIFIED);

  const picture = Buffer.from('not really a picture');
  const signature = await clientOf(sandbox.url, PeltraService, sessionId).callCreateUploadSignature(
    {
      contentLength: String(picture.length),
      contentMd5: createHash('md5').update(picture).digest('base64'),
      contentType: 'image/png',
    },
  );
  // Sends the headers that came with the signature, whatever the body is, so a body that doesn't
  // match them can be tried too.
  const put = (body: Buffer, url = signature.uploadUrl) =>
    fetch(url, { method: 'PUT', headers: signature.headers, body: new Uint8Array(body) });
  // The address for reading the object doesn't accept an upload. Only `uploadUrl` does.
  expect((await put(picture, signature.objectUrl)).status).toBe(403);
  // This text has 20 bytes, just like the right picture, so the length fits and only the MD5 sum
  // can give it away.
  expect((await put(Buffer.from('another picture, sir'))).status).toBe(400);
  const stored = await put(picture);
  expect(stored.status).toBe(200);
  expect(await stored.text()).not.toBe('');

  await clientOf(sandbox.url, PeltraService, sessionId).callUpdateProfile({
    nickname: '新来的',
    gender: GenderOfPeltra.GENDER_FEMALE,
    avatarObjectId: signature.objectId,
  });

  // The same folder with a new server: the profile, the picture and the session must all come back
  // from the disk. The old `sessionId` is used again without a new login.
  await sandbox.stop();
  sandbox = await startSandbox({ port: 0, folder });
  const { base } = await clientOf(sandbox.url, PeltraService, sessionId).callGetProfileV2();
  expect(base).toMatchObject({ nickname: '新来的', gender: GenderOfPeltra.GENDER_FEMALE });
  const avatar = await fetch(base?.avatarUrl ?? '');
  expect(Buffer.from(await avatar.arrayBuffer())).toEqual(picture);
  expect(avatar.headers.get('content-type')).toBe('image/png');
});

test('a code works once, also after a wrong try', async () => {
  // A phone number that is too short gets no code at all.
  await expect(requestCode(sandbox.url, '1380000')).rejects.toMatchObject({ status: 400 });
  const challenge = await requestCode(sandbox.url, organiser);
  // The wrong try must not use up the challenge. The right code still works after it, and then a
  // second use counts as expired.
  await expect(answerCode(sandbox.url, challenge, '0000')).rejects.toMatchObject({
    status: 400,
    msg: '验证码错误，请重新输入',
  });
  await answerCode(sandbox.url, challenge, '1234');
  await expect(answerCode(sandbox.url, challenge, '1234')).rejects.toMatchObject({
    msg: '验证码已过期，请重新获取',
  });
});

test('a code of WeChat binds the account of one person, who can repeat the request', async () => {
  // Logs in anew for each call, so the repeated request below comes from the same person but from
  // another session.
  const bind = async (code: string, cellphone = organiser) => {
    const { sessionId } = await logIn(sandbox.url, cellphone);
    return clientOf(sandbox.url, AuthService, sessionId).callBindWeixin({ code });
  };
  const given = await fetch(`${sandbox.url}/wechat/codes`, { method: 'POST' });
  const { code } = (await given.json()) as { code: string };

  await expect(bind('made up')).rejects.toMatchObject({ status: 400 });
  // Binding the same code twice must give the same answer, as after a retry. Another person's try
  // with that code fails.
  for (const _ of [1, 2]) {
    expect((await bind(code)).bindweixinInfo).toMatchObject({ bindWeixin: true });
  }
  await expect(bind(code, '13800000002')).rejects.toMatchObject({ status: 400 });
});

test('a session ends with the log-out, with the account and when a test says so', async () => {
  // Any method that needs a login would do here. It resolves while the session lives and fails
  // with 401 afterwards.
  const askWho = (token: string) => clientOf(sandbox.url, PeltraService, token).callGetProfileV2();

  // Two sessions of one person, to show that a log-out ends only its own.
  const first = await logIn(sandbox.url, organiser);
  const second = await logIn(sandbox.url, organiser);
  await clientOf(sandbox.url, AuthService, first.sessionId).callLogout();
  await expect(askWho(first.sessionId)).rejects.toMatchObject({ status: 401 });
  // There is nothing to compare: the test fails if this call throws.
  await askWho(second.sessionId);

  // The code is requested for the deactivation, not for a login, which is why the type is passed.
  const challengeToken = await requestCode(
    sandbox.url,
    organiser,
    SmsVerificationType.DEACTIVATION,
  );
  await clientOf(sandbox.url, AuthService, second.sessionId).callDeactivate({
    challengeToken,
    verifyCode: '1234',
  });
  await expect(askWho(second.sessionId)).rejects.toMatchObject({ status: 401 });

  const third = await logIn(sandbox.url, organiser);
  // The number is free again after the deactivation, so the same login creates a new account.
  expect(third.isNewUser).toBe(true);
  await misbehave({ expireSessions: true });
  await expect(askWho(third.sessionId)).rejects.toMatchObject({ status: 401 });
});

test('an account stays while its club sells campaigns that nobody else runs', async () => {
  const founder = '13957100033';
  const { sessionId } = await logIn(sandbox.url, founder);
  const auth = clientOf(sandbox.url, AuthService, sessionId);
  const challengeToken = await requestCode(sandbox.url, founder, SmsVerificationType.DEACTIVATION);
  const attempt = auth.callDeactivate({ challengeToken, verifyCode: '1234' });
  await expect(attempt).rejects.toMatchObject({ code: 'CAMPAIGNS_OPEN' });
  // The refused deactivation must leave the session and the account usable, so this call must not
  // throw.
  await clientOf(sandbox.url, PeltraService, sessionId).callGetProfileV2();
});

test('applies the faults that a test asks for, and names missing methods', async () => {
  const { sessionId } = await logIn(sandbox.url, organiser);
  const peltra = clientOf(sandbox.url, PeltraService, sessionId);
  const getClubInfo = () => peltra.callGetClubInfo({ clubId: 'c101' });

  await misbehave({ method: 'GetClubInfo', status: 500, code: 'BUSY', msg: '太忙了' });
  await expect(getClubInfo()).rejects.toEqual({ status: 500, code: 'BUSY', msg: '太忙了' });
  await misbehave({ unreachable: true });
  // The server drops the connection without a reply, so the error comes from `fetch` itself and
  // has no status.
  await expect(getClubInfo()).rejects.toThrow('fetch failed');
  await fetch(`${sandbox.url}/sandbox/misbehave`, { method: 'DELETE' });
  // The second origin begins like an allowed one, so it checks that the host is compared to its
  // end. Browsers send the text "null" for pages without an origin of their own, such as sandboxed
  // frames.
  for (const origin of ['https://foreign.example', 'http://localhost.foreign.example', 'null']) {
    expect(await misbehave({ unreachable: true }, { origin })).toHaveProperty('status', 403);
  }
  // Works only if none of the three refused requests has added its fault.
  await getClubInfo();

  const path = `${PetService.typeName}/FeedPet`;
  // Calls `answerCall` directly with a service that has no methods written for it. The error must
  // name the method, so that a developer sees what to add.
  const unwritten = answerCall(
    collectEndpoints([PetService], []),
    path,
    new Uint8Array(),
    {} as Call,
  );
  await expect(unwritten).rejects.toMatchObject({
    status: 501,
    message: expect.stringContaining('PetService.FeedPet'),
  });
});

test('every address of the app opens it, and nothing outside its folder', async () => {
  // The server from `beforeEach` was started without this `dist`, so a new one has to replace it.
  await sandbox.stop();
  const dist = join(folder, 'dist');
  mkdirSync(join(dist, 'assets'), { recursive: true });
  writeFileSync(join(dist, 'index.html'), '<title>Peltra</title>');
  writeFileSync(join(dist, 'assets/app-1a2b.js'), 'start()');
  sandbox = await startSandbox({ port: 0, folder, dist });

  const open = async (path: string) => {
    const response = await fetch(`${sandbox.url}${path}`);
    return [response.status, await response.text()];
  };
  expect(await open('/post_detail?postId=p1')).toEqual([200, '<title>Peltra</title>']);
  expect(await open('/assets/app-1a2b.js')).toEqual([200, 'start()']);
  // A file that doesn't exist gives the start page with 200, not a 404, just like an address
  // within the app.
  expect(await open('/assets/app-gone.js')).toEqual([200, '<title>Peltra</title>']);
  // `fetch` would resolve a plain `../` before sending. The encoded slash keeps the dots in the
  // path, so the server itself has to deal with them.
  expect(await open('/..%2fjournal.jsonl')).toEqual([200, '<title>Peltra</title>']);
});

/**
 * Returns the response without checking it, so a test can also look at a refusal.
 */
const misbehave = (mishap: object, headers = {}) =>
  fetch(`${sandbox.url}/sandbox/misbehave`, {
    method: 'POST',
    headers,
    body: JSON.stringify(mishap),
  });

// Odd paths and bodies that are not the expected JSON. An empty body means a GET. A refusal with a
// 4xx status is fine, as only 500 counts as a failure.
test.each([
  ['//', ''],
  ['/pages/walk', 'no JSON'],
  ['/im/send', 'null'],
  ['/wechat/cards', '['],
])('does not fail when %s gets "%s"', async (path, body) => {
  const answer = await fetch(`${sandbox.url}${path}`, body ? { method: 'POST', body } : {});
  expect(answer.status).not.toBe(500);
});
