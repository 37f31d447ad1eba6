import 'fake-indexeddb/auto';
import { expect, test } from 'vitest';
import { WebSocket } from 'ws';
import { openChatClient } from '#/platform/chat/openChatClient';
import { provideSandbox } from '../testSandbox.ts';
import { openTestPhone } from './testPhone.ts';

const sandbox = provideSandbox();

test('a text goes to another phone, and the answer comes back', async () => {
  const other = await openTestPhone(sandbox.url, '19900000002');
  await other.ask('logIn', {});
  const { proof } = await openTestPhone(sandbox.url, '19900000001');
  const url = `${sandbox.url}/im/`;
  const client = openChatClient({ appId: 1, url, webSocket: WebSocket as never });
  const received: string[] = [];
  client.addListener({
    messageChanged: ({ id, status }) => received.push(`${id} ${status}`),
    messagesReceived: (messages) => received.push(...messages.map(({ id }) => id)),
  });
  expect(await client.logIn(proof.userId, proof.signature)).toMatchObject({ code: 0 });
  const id = `c2c_${other.userId}`;
  expect(await client.listMessages(id, '')).toMatchObject({ data: { messages: [] } });

  const sent = await client.sendMessage(id, { kind: 'txt', text: '周六去爬山吗？' });
  expect(sent.data).toMatchObject({ status: 'sending', order: 0 });
  await expect.poll(() => received).toEqual([`${sent.data?.id} delivered`]);
  await other.write('answer', `c2c_${proof.userId}`, '好啊');
  await expect.poll(() => received.at(-1)).toBe('answer');
  const { data: page } = await client.listMessages(id, '');
  expect(page?.messages.map((message) => message.id)).toEqual(['answer', sent.data?.id]);
  client.dispose();
});
