import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { type Sandbox, startSandbox } from '../server.ts';
import { openTestPhone } from './testPhone.ts';

const organiser = '13800000001';
const member = '13800000002';

let folder: string;
let sandbox: Sandbox;

beforeEach(async () => {
  folder = mkdtempSync(join(tmpdir(), 'peltra-sandbox-'));
  sandbox = await startSandbox({ port: 0, folder });
});

afterEach(async () => {
  await sandbox.stop();
  rmSync(folder, { recursive: true });
});

const misbehave = (mishap?: object) =>
  fetch(`${sandbox.url}/sandbox/misbehave`, {
    method: mishap ? 'POST' : 'DELETE',
    body: mishap && JSON.stringify(mishap),
  });

test('calls fail and answers get lost when a test asks for it, but no message counts twice', async () => {
  const one = await openTestPhone(sandbox.url, organiser);
  const other = await openTestPhone(sandbox.url, member);
  const write = () => one.write('1', `c2c_${other.userId}`, '出发');
  await misbehave({ method: 'im/send', code: '81234', msg: '今天不行' });
  expect(await write()).toEqual({ code: 81234, description: '今天不行' });
  await misbehave();
  await misbehave({ method: 'im', breaksOff: true });
  await expect(write()).rejects.toThrow();
  await misbehave();
  const { data } = await write();
  expect(await write()).toMatchObject({ data: { msgID: data?.msgID } });
  const query = { conversationId: `c2c_${one.userId}`, beforeOrder: 0, count: 2 };
  const { data: messages = [] } = await other.ask('listMessages', query);
  expect(messages.map(({ msgID }) => msgID === data?.msgID)).toEqual([true, false]);
});

test('a silenced link catches up afterwards, and a cut one ends', async () => {
  const one = await openTestPhone(sandbox.url, organiser);
  const other = await openTestPhone(sandbox.url, member);
  const link = other.listen();
  await link.hear();
  await misbehave({ method: 'im/events', isSilent: true });
  link.socket.send('{"ping":1}');
  for (const text of ['一', '二']) await one.write(text, `c2c_${other.userId}`, text);
  await misbehave();
  expect([await link.hear(), await link.hear(), await link.hear()]).toMatchObject([
    { pong: 1 },
    { event: { message: { content: { text: '一' } } } },
    { event: { message: { content: { text: '二' } } } },
  ]);
  await misbehave({ method: 'im/events', unreachable: true });
  expect(await link.hear()).toBeUndefined();
  expect(await other.listen().hear()).toBeUndefined();
});

test('a restart keeps the order of the messages and the one device', async () => {
  const before = await openTestPhone(sandbox.url, organiser, 'phone');
  await before.ask('logIn', {});
  await before.write('1', 'c2c_im-u1002', '可以，慢慢走');
  await sandbox.stop();
  sandbox = await startSandbox({ port: 0, folder });

  const again = await openTestPhone(sandbox.url, organiser, 'phone');
  const query = { conversationId: 'c2c_im-u1002', beforeOrder: 0, count: 50 };
  const { data: messages = [] } = await again.ask('listMessages', query);
  expect(messages[0]).toMatchObject({ id: '1' });
  const times = messages.map(({ time }) => time);
  expect(times).toEqual([...times].sort((one, other) => other - one));
  const tablet = await openTestPhone(sandbox.url, organiser, 'tablet');
  expect(await tablet.ask('getTotalUnreadCount', {})).toMatchObject({ code: 6208 });
});

test.each([undefined, { kind: 'txt' }])(
  'a message with the content %o is refused',
  async (content) => {
    const phone = await openTestPhone(sandbox.url, organiser);
    const message = { id: '1', conversationId: `c2c_${phone.userId}`, content: content as never };
    expect((await phone.ask('send', message)).code).not.toBe(0);
  },
);
