import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { MessageContent } from '#/platform/chat/chatTypes';
import { seededRandom } from '../random.ts';
import { type Sandbox, startSandbox } from '../server.ts';
import { chooseAnswer } from './answers.ts';
import { openTestPhone } from './testPhone.ts';

let folder: string;
let sandbox: Sandbox;

beforeAll(async () => {
  folder = mkdtempSync(join(tmpdir(), 'peltra-sandbox-'));
  sandbox = await startSandbox({ port: 0, folder, isLively: true });
});

afterAll(async () => {
  await sandbox.stop();
  rmSync(folder, { recursive: true });
});

test('people of the sandbox read and answer, unless a user is logged in as them', async () => {
  const newcomer = await openTestPhone(sandbox.url, '19900000001');
  await newcomer.ask('logIn', {});
  await newcomer.ask('logIn', {});
  const { data } = await newcomer.ask('listConversations', { nextSeq: '0', count: 100 });
  expect(data?.conversations).toMatchObject([{ showName: 'Peltra 小秘书', unreadCount: 1 }]);

  const member = await openTestPhone(sandbox.url, '13800000002');
  const link = newcomer.listen();
  await link.hear();
  await newcomer.write('1', `c2c_${member.userId}`, '你好');
  await newcomer.write('2', 'c2c_im-u1001', '周六几点集合？');
  const answers = [await link.hearOf('message'), await link.hearOf('message')];
  answers.push(await link.hearOf('message'));
  expect(answers.map(({ message }) => message.sender.userId)).toEqual([
    newcomer.userId,
    newcomer.userId,
    'im-u1001',
  ]);
  link.socket.close();
});

const say = (text: string): MessageContent => ({ kind: 'txt', text });

test.each<[string, MessageContent, number, RegExp]>([
  ['the time', say('周六几点集合？'), 1, /提前十分钟|四五个小时/],
  ['the place', say('集合点在哪里？'), 1, /地铁/],
  ['the price', say('多少钱呀'), 1, /活动页/],
  ['thanks', say('好的谢谢！'), 1, /客气|小事/],
  ['a picture', { kind: 'image', url: '', width: 1, height: 1 }, 1, /美|拍|图片/],
  ['a voice message', { kind: 'audio', url: '', seconds: 2 }, 1, /语音|听到/],
  ['anything, after a few turns', say('你好'), 6, /忙|出门|不聊/],
])('answers %s with something that fits', (_, content, turn, answer) => {
  for (const seed of 'abcdef') {
    expect(chooseAnswer(content, turn, seededRandom(seed))).toMatch(answer);
  }
});
